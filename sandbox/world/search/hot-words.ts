/** What shoppers look for most, the first one most of all. */
export const hotWords = ['草莓', '露营帐篷', '降噪耳机', '连衣裙', '牛排', '拉杆箱', '口红', '大米']
