/**
 * Hashes of texts, as lower-case hexadecimal.
 */
import { CryptoModule } from '#/platform/modules/crypto';

export const SHA512 = (text: string): Promise<string> => CryptoModule.sha512(text);
export const SHA256 = (text: string): Promise<string> => CryptoModule.sha256(text);
export const SHA1 = (text: string): Promise<string> => CryptoModule.sha1(text);
/**
 * Both parameters are plain texts, so swapping them compiles and gives a different hash without an
 * error.
 */
export const HMAC256 = (data: string, key: string): Promise<string> => CryptoModule.hmac256(data, key);
