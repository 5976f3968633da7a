import type { CardAnalysis } from '@/api/maker'
import { posterPictureUrl, type PosterLook } from '../../pictures/picture-urls'

/** Demo picture for trying out forms that read photos of cards and papers. */
interface DemoDocument {
  name: string
  /**
   * Type of the document. 1: front of an identity card, 2: business licence, 3: bank card. Missing for the back of an
   * identity card, from which nothing is read.
   */
  type?: 1 | 2 | 3
  picture: string
  reads?: CardAnalysis
}

const drawDocument = (title: string, text: string, emoji: string, look: PosterLook) =>
  posterPictureUrl({ title, text, emojis: [emoji], look, width: 856, height: 540 })

const demoIdentityCard = (name: string, number: string, emoji: string, look: PosterLook): DemoDocument => ({
  name: `身份证正面 ${name}`,
  type: 1,
  picture: drawDocument(name, number, emoji, look),
  reads: { name, number },
})

/**
 * Demo pictures, each with colours of its own. The sandbox recognises them by their look, even after a phone has
 * compressed them.
 */
export const demoDocuments: DemoDocument[] = [
  demoIdentityCard('林小满', '310115199605200028', '👩', 'sport'),
  { name: '身份证反面', picture: drawDocument('居民身份证', '浦东分局 长期', '🏛️', 'snack') },
  {
    name: '营业执照',
    type: 2,
    picture: drawDocument('营业执照', '满满生活用品有限公司', '📜', 'red'),
    reads: {
      registration_number: '91310115MA1K4LUM0N',
      name: '上海满满生活用品有限公司',
      address: '上海市浦东新区世纪大道100号',
      found_date: '2019年03月12日',
      business_term: '长期',
    },
  },
  {
    name: '银行卡',
    type: 3,
    picture: drawDocument('招商银行', '6225 8802 1234 5678', '💳', 'night'),
    reads: { card_number: '6225880212345678', bank_name: '招商银行' },
  },
  demoIdentityCard('周远', '320106199108150317', '👨', 'green'),
]
