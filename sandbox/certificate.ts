import { generateKeyPairSync, randomBytes, sign, X509Certificate } from 'node:crypto'
import { saveToDataFolder, readFromDataFolder } from './data-folder'
import { day } from './world/tools/clock'

/** Encodes a value in DER, the binary format of certificates: first its kind, then its length, then its content. */
function encodeDer(kind: number, ...parts: (Uint8Array | string)[]) {
  const content = Buffer.concat(parts.map((part) => Buffer.from(part as string)))
  const { length } = content
  const size = length < 128 ? [length] : [0x82, length >> 8, length & 255]
  return Buffer.concat([Buffer.from([kind, ...size]), content])
}
const derSequence = (...parts: Uint8Array[]) => encodeDer(0x30, ...parts)
const derObjectId = (hex: string) => encodeDer(0x06, Buffer.from(hex, 'hex'))
const derTime = (ms: number) => encodeDer(0x17, `${new Date(ms).toISOString().slice(2, 19).replace(/\D/g, '')}Z`)

const objectIds = {
  commonName: derObjectId('550403'),
  ecdsaWithSha256: derObjectId('2a8648ce3d040302'),
  otherNames: derObjectId('551d11'),
  usage: derObjectId('551d25'),
  server: derObjectId('2b06010505070301'),
}

function makeCertificate(addresses: string[]) {
  const { publicKey, privateKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' })
  const name = derSequence(encodeDer(0x31, derSequence(objectIds.commonName, encodeDer(0x0c, 'Lumeno sandbox'))))
  const ipAddresses = addresses.map((address) => encodeDer(0x87, Buffer.from(address.split('.').map(Number))))
  const content = derSequence(
    encodeDer(0xa0, encodeDer(0x02, Buffer.from([2]))), // X.509 version 3
    encodeDer(0x02, Buffer.from([1]), randomBytes(15)), // random serial number: browsers refuse a known one with a new key
    derSequence(objectIds.ecdsaWithSha256),
    name,
    derSequence(derTime(Date.now() - day), derTime(Date.now() + 365 * day)),
    name,
    publicKey.export({ type: 'spki', format: 'der' }),
    encodeDer(
      0xa3,
      derSequence(
        derSequence(objectIds.otherNames, encodeDer(0x04, derSequence(encodeDer(0x82, 'localhost'), ...ipAddresses))),
        derSequence(objectIds.usage, encodeDer(0x04, derSequence(objectIds.server))),
      ),
    ),
  )
  const signature = encodeDer(0x03, Buffer.from([0]), sign('sha256', content, privateKey))
  const certificate = new X509Certificate(derSequence(content, derSequence(objectIds.ecdsaWithSha256), signature))
  return certificate.toString() + privateKey.export({ type: 'pkcs8', format: 'pem' })
}

function isValidFor(pem: string, addresses: string[]) {
  const certificate = new X509Certificate(pem)
  return (
    Date.parse(certificate.validTo) > Date.now() + day && addresses.every((address) => certificate.checkIP(address))
  )
}

const file = 'certificate.pem'

/**
 * Returns a certificate for localhost and these IPv4 addresses, and its private key, in one text. Reuses the saved
 * certificate if it fits, since phones remember that their owner has accepted it.
 */
export function certificateFor(addresses: string[], saved = readFromDataFolder(file)?.toString()) {
  if (saved && isValidFor(saved, addresses)) return saved
  const created = makeCertificate(addresses)
  saveToDataFolder(file, created)
  return created
}
