import { defineServices } from '../service'
import { regions, regionsUnder, type Region } from '../world'

const cityRow = ({ code, name }: Region) => ({ areaCode: code, areaName: name })
const hotCities = [310100, 110100, 440100, 440300, 330100, 510100, 320100, 420100, 500100]

/**
 * Cities that a shopper can choose. Left out are cities without a point in `regions.txt`, and entries that aren't real
 * cities but group the districts that a province runs itself.
 */
const cities = regions.filter(({ level, name, points }) => level === 2 && points.length && !/直辖|^县$/.test(name))

function citiesByInitial() {
  const initials = [...new Set(cities.map(({ abbreviation }) => abbreviation))].toSorted()
  return initials.map((initials) => ({
    initials,
    infoVOList: cities.filter(({ abbreviation }) => abbreviation === initials).map(cityRow),
  }))
}

export default defineServices({
  'GET /social-web/frontapi/common/location/children/list': ({ query }) =>
    regionsUnder(query.parentCode).map(({ code, name, abbreviation, level }) => ({ code, name, abbreviation, level })),
  'GET /social-web/frontapi/common/location/list': () => ({
    hotCityList: cities.filter(({ code }) => hotCities.includes(code)).map(cityRow),
    initialsAreaVOList: citiesByInitial(),
  }),
})
