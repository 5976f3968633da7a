interface Area {
  code: number
  name: string
}

const city = (areaName: string, provinceCode: number, province: string, code: number, name: string) => ({
  areaName,
  value: [
    { code: provinceCode, name: province },
    { code, name },
  ] as [Area, Area],
})

/** Cities that the region picker (`mAddressPicker`) offers first. */
export const hotCityList = [
  city('北京', 110000, '北京市', 110100, '北京市'),
  city('上海', 310000, '上海市', 310100, '上海市'),
  city('广州', 440000, '广东省', 440100, '广州市'),
  city('深圳', 440000, '广东省', 440300, '深圳市'),
  city('杭州', 330000, '浙江省', 330100, '杭州市'),
  city('南京', 320000, '江苏省', 320100, '南京市'),
  city('苏州', 320000, '江苏省', 320500, '苏州市'),
  city('天津', 120000, '天津市', 120100, '天津市'),
  city('武汉', 420000, '湖北省', 420100, '武汉市'),
  city('长沙', 430000, '湖南省', 430100, '长沙市'),
  city('重庆', 500000, '重庆市', 500100, '重庆市'),
  city('成都', 510000, '四川省', 510100, '成都市'),
]
