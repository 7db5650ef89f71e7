/**
 * Makes and reads access tokens. They are encrypted, so only the backend can read whose they are. The key is stored on
 * this machine, so that tokens stay valid after a restart.
 */
import { createCipheriv, createDecipheriv, randomBytes, randomUUID } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { dirname, join } from 'node:path';

/** Older projects store their key here. */
const ownFile = '.cache/sandbox/token-key';
/** Outside the project, because a browser keeps its wallet when the project is cleaned up or cloned again. */
const sharedFile = join(homedir(), '.cache/kelvo/token-key');
const cipher = 'aes-256-gcm';
const [keyBytes, nonceBytes, tagBytes] = [32, 12, 16];

let key: Buffer | undefined;

function readKey(): Buffer {
  if (existsSync(ownFile)) return readFileSync(ownFile);
  try {
    return keyIn(sharedFile);
  } catch {
    // Some users can't write to their home folder.
    return keyIn(ownFile);
  }
}

function keyIn(file: string): Buffer {
  if (!existsSync(file)) {
    mkdirSync(dirname(file), { recursive: true });
    // The file is written under another name first. Otherwise, a second sandbox that starts now could read half a key.
    const whole = `${file}-${randomUUID()}`;
    writeFileSync(whole, randomBytes(keyBytes), { mode: 0o600 });
    renameSync(whole, file);
  }
  return readFileSync(file);
}

/** Makes all earlier tokens unreadable until this process ends. */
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

/** Throws if the token was made with another key. */
export function readToken(token: string): unknown {
  const bytes = Buffer.from(token, 'base64url');
  try {
    return JSON.parse(open(bytes).toString());
  } catch {
    // The tokens of the first version weren't encrypted, and some wallets still have them.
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
