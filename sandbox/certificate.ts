import { generateKeyPairSync, randomBytes, sign, X509Certificate } from 'node:crypto'
import { saveToDataFolder, readFromDataFolder } from './data-folder'
import { day } from './world/tools/clock'

/** Encodes a value in DER, the binary format of certificates: first its kind, then its length, then its content. */
function der(kind: number, ...parts: (Uint8Array | string)[]) {
  const content = Buffer.concat(parts.map((part) => Buffer.from(part as string)))
  const { length } = content
  const size = length < 128 ? [length] : [0x82, length >> 8, length & 255]
  return Buffer.concat([Buffer.from([kind, ...size]), content])
}
const list = (...parts: Uint8Array[]) => der(0x30, ...parts)
const id = (hex: string) => der(0x06, Buffer.from(hex, 'hex'))
const time = (ms: number) => der(0x17, `${new Date(ms).toISOString().slice(2, 19).replace(/\D/g, '')}Z`)

const ids = {
  commonName: id('550403'),
  ecdsaWithSha256: id('2a8648ce3d040302'),
  otherNames: id('551d11'),
  usage: id('551d25'),
  server: id('2b06010505070301'),
}

function makeCertificate(addresses: string[]) {
  const { publicKey, privateKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' })
  const name = list(der(0x31, list(ids.commonName, der(0x0c, 'Lumeno sandbox'))))
  const ipAddresses = addresses.map((address) => der(0x87, Buffer.from(address.split('.').map(Number))))
  const content = list(
    der(0xa0, der(0x02, Buffer.from([2]))), // X.509 version 3
    der(0x02, Buffer.from([1]), randomBytes(15)), // serial number: browsers refuse a known number with a new key
    list(ids.ecdsaWithSha256),
    name,
    list(time(Date.now() - day), time(Date.now() + 365 * day)),
    name,
    publicKey.export({ type: 'spki', format: 'der' }),
    der(
      0xa3,
      list(
        list(ids.otherNames, der(0x04, list(der(0x82, 'localhost'), ...ipAddresses))),
        list(ids.usage, der(0x04, list(ids.server))),
      ),
    ),
  )
  const signature = der(0x03, Buffer.from([0]), sign('sha256', content, privateKey))
  const certificate = new X509Certificate(list(content, list(ids.ecdsaWithSha256), signature))
  return certificate.toString() + privateKey.export({ type: 'pkcs8', format: 'pem' })
}

function isFit(pem: string, addresses: string[]) {
  const certificate = new X509Certificate(pem)
  return (
    Date.parse(certificate.validTo) > Date.now() + day && addresses.every((address) => certificate.checkIP(address))
  )
}

const file = 'certificate.pem'

/**
 * Returns the certificate and its private key in one text, valid for localhost and these IPv4 addresses. The saved
 * certificate is used again as long as it is valid for all of them, since phones remember that their owner has accepted
 * it.
 */
export function certificateFor(addresses: string[], saved = readFromDataFolder(file)?.toString()) {
  if (saved && isFit(saved, addresses)) return saved
  const made = makeCertificate(addresses)
  saveToDataFolder(file, made)
  return made
}
