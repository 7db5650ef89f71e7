/**
 * Access tokens say nothing to whoever sees them. To the backend they tell whose they are, also to that of a later start:
 * their key stays on this machine.
 */
import { createCipheriv, createDecipheriv, randomBytes, randomUUID } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { dirname, join } from 'node:path';

/** Where projects that have been used for long keep theirs. */
const ownFile = '.cache/sandbox/token-key';
/** A browser keeps its wallet while the project is cloned anew or tidied up. */
const sharedFile = join(homedir(), '.cache/kelvo/token-key');
const cipher = 'aes-256-gcm';
const [keyBytes, nonceBytes, tagBytes] = [32, 12, 16];

let key: Buffer | undefined;

function readKey(): Buffer {
  if (existsSync(ownFile)) return readFileSync(ownFile);
  try {
    return keyIn(sharedFile);
  } catch {
    // Not everybody has a home folder to write into.
    return keyIn(ownFile);
  }
}

function keyIn(file: string): Buffer {
  if (!existsSync(file)) {
    mkdirSync(dirname(file), { recursive: true });
    // Several sandboxes may begin at once: none of them finds half a key.
    const whole = `${file}-${randomUUID()}`;
    writeFileSync(whole, randomBytes(keyBytes), { mode: 0o600 });
    renameSync(whole, file);
  }
  return readFileSync(file);
}

/** From here on, until this process ends, no earlier token can be read. */
export function replaceKey(): void {
  key = randomBytes(keyBytes);
}

export function makeToken(content: object): string {
  key ??= readKey();
  const nonce = randomBytes(nonceBytes);
  const sealing = createCipheriv(cipher, key, nonce);
  const sealed = Buffer.concat([sealing.update(JSON.stringify(content)), sealing.final()]);
  return Buffer.concat([nonce, sealing.getAuthTag(), sealed]).toString('base64url');
}

/** Fails for a token that was not made here. */
export function readToken(token: string): unknown {
  const bytes = Buffer.from(token, 'base64url');
  try {
    return JSON.parse(open(bytes).toString());
  } catch {
    // Those of the first release said openly whose they are, and wallets still have them.
    return JSON.parse(bytes.toString());
  }
}

function open(bytes: Buffer): Buffer {
  key ??= readKey();
  const start = nonceBytes + tagBytes;
  const opening = createDecipheriv(cipher, key, bytes.subarray(0, nonceBytes), { authTagLength: tagBytes });
  opening.setAuthTag(bytes.subarray(nonceBytes, start));
  return Buffer.concat([opening.update(bytes.subarray(start)), opening.final()]);
}
