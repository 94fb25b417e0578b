/** Where in it somebody lives no map knows: "金桂路26号桂语花园" has no door, "桂语花园3栋502" and "淦河大道1号" have one. */
export const lacksDoor = (address: string) => !/[\da-z一二三四五六七八九十]\s*(号?楼|栋|幢|座|单元|室|房|户|层|组)|\d\s*号?\s*$/i.test(address)

export const DOOR_MISSING = '请填写楼栋、单元和门牌号'
