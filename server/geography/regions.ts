/** District codes have six digits: two for the province, two for the city, two for the district. */

/** A province and a city hold all their districts. Without a region everything counts. */
export const inRegion = (districtCode: string, region: string) => districtCode.startsWith(region.replace(/(00){1,2}$/, ''))
