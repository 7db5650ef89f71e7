/**
 * Calculates the digest with which the backend confirms a sign request. It is different for each device, so a request
 * that was changed on its way, or made for another device, has a wrong digest.
 */
import { SHA1 } from '#/base/crypto';
import { GetDeviceUniqueId } from '#/base/device';

/** Returns the same text for equal values, whatever the order of their members. The backend does the same. */
function serialize(value: unknown): string {
  if (Array.isArray(value)) return `[${value.map(serialize).join(',')}]`;
  if (typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean') {
    return JSON.stringify(value);
  }
  if (typeof value !== 'object' || value === null) throw new Error(`Invalid object type ${typeof value}`);
  const members = new Map(Object.entries(value));
  const names = [...members.keys()].sort();
  return `{${JSON.stringify(names)}${names.map((name) => `${serialize(members.get(name))},`).join('')}}`;
}

export const DigestSerializeWithSHA1 = {
  DIGEST_HASH_ALGO: 'DigestSerializeWithSHA1',

  serialize,

  async digest(request: unknown): Promise<string> {
    if (typeof request !== 'object' || request === null) {
      throw new Error('digest `request_json` should be valid object!');
    }
    return SHA1(`${await SHA1(serialize(request))}+${GetDeviceUniqueId()}`);
  },
};
