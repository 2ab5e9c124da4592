/** Encrypts and decrypts the data in invitation texts, which users copy and paste. Every copy of the app has the key,
 *  so this keeps no secret. */
import { cbc } from '@noble/ciphers/aes.js'
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/ciphers/utils.js'
import { settings } from '@/settings'

const cipher = () => cbc(utf8ToBytes(settings.fieldKey), utf8ToBytes(settings.fieldKey))

export const aes_encrypt = (value: string | object): string =>
  bytesToHex(cipher().encrypt(utf8ToBytes(typeof value === 'string' ? value : JSON.stringify(value))))

export const aes_decrypt = (hex: string): string =>
  new TextDecoder('utf-8', { fatal: true }).decode(cipher().decrypt(hexToBytes(hex)))
