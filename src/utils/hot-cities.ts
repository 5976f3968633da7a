/**
 * Turns flat rows of names and codes into the nested pairs of province and city that make up
 * `hotCityList`.
 */
interface Area {
  code: number
  name: string
}

/**
 * The province comes before the city: 深圳 gets 440000 广东省, then 440300 深圳市. For 北京 both names are
 * 北京市, and only the codes 110000 and 110100 differ.
 */
const hotCity = (areaName: string, provinceCode: number, province: string, code: number, name: string) => ({
  areaName,
  value: [
    { code: provinceCode, name: province },
    { code, name },
  ] as [Area, Area],
})

/** Cities that the region picker (`mAddressPicker`) offers first. */
export const hotCityList = [
  hotCity('北京', 110000, '北京市', 110100, '北京市'),
  hotCity('上海', 310000, '上海市', 310100, '上海市'),
  hotCity('广州', 440000, '广东省', 440100, '广州市'),
  hotCity('深圳', 440000, '广东省', 440300, '深圳市'),
  hotCity('杭州', 330000, '浙江省', 330100, '杭州市'),
  hotCity('南京', 320000, '江苏省', 320100, '南京市'),
  hotCity('苏州', 320000, '江苏省', 320500, '苏州市'),
  hotCity('天津', 120000, '天津市', 120100, '天津市'),
  hotCity('武汉', 420000, '湖北省', 420100, '武汉市'),
  hotCity('长沙', 430000, '湖南省', 430100, '长沙市'),
  hotCity('重庆', 500000, '重庆市', 500100, '重庆市'),
  hotCity('成都', 510000, '四川省', 510100, '成都市'),
]
