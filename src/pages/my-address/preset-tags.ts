/**
 * Three fixed address labels: home, company and school.
 */
export const presetTags = ['家', '公司', '学校']
