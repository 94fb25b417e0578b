/** What goods are counted and measured in. */
export const UNIT = '(?:[杯碗份个件瓶盒袋斤束条双串笼只台扇次节天盆包套支把枚枝升克码寸回]|毫升)'
