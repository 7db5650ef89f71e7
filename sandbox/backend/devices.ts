/**
 * The devices that registered, and the check of the token that each of their requests carries:
 * `Bearer ACCESS.COUNTER.DIGEST`, and `.HASH` behind it once the device has refreshed its tokens.
 */
import { createHash, randomUUID } from 'node:crypto';
import { Failure } from './failure';

export interface Device {
  user: string;
  uuid: string;
  /** The phone's own identifier, part of the digest of every token. */
  uniqueId: string;
  pushToken?: string;
  refreshToken?: string;
  bearerHash?: string;
  usedCounters: Set<number>;
  /** Every call but the refresh is turned away until the device has refreshed its tokens. */
  mustRefresh: boolean;
}

const codes = { badToken: 401, staleToken: 890 };

export class Devices {
  private readonly byAccessToken = new Map<string, Device>();

  all(): Device[] {
    return [...this.byAccessToken.values()];
  }

  activate(user: string, uuid: string, uniqueId: string, pushToken?: string): string {
    const accessToken = Buffer.from(JSON.stringify({ user, uuid, uniqueId })).toString('base64url');
    this.byAccessToken.set(accessToken, {
      user,
      uuid,
      uniqueId,
      pushToken,
      usedCounters: new Set(),
      mustRefresh: false,
    });
    return accessToken;
  }

  authenticate(authorization: string | undefined, isRefresh: boolean): Device {
    const [, accessToken = '', counterText = '', digest, bearerHash] =
      authorization?.match(/^Bearer ([\w-]+)\.(\d+)\.([0-9a-f]{64})(?:\.([\w-]+))?$/) ?? [];
    const device = this.byAccessToken.get(accessToken) ?? this.recall(accessToken);
    const counter = Number(counterText);
    const expected = createHash('sha256').update(`${accessToken}${device.uniqueId}${counterText}`).digest('hex');
    if (digest !== expected) throw new Failure(codes.badToken, 'The digest of the token is wrong.');
    if (device.usedCounters.has(counter)) throw new Failure(codes.badToken, `The counter ${counter} was used before.`);
    device.usedCounters.add(counter);
    if (!isRefresh && (device.mustRefresh || bearerHash !== device.bearerHash)) {
      throw new Failure(codes.staleToken, 'The tokens must be refreshed.');
    }
    return device;
  }

  refresh(device: Device, refreshToken: unknown): { refresh_token: string; bearer_hash: string } {
    if (device.refreshToken !== undefined && refreshToken !== device.refreshToken) {
      throw new Failure(codes.badToken, 'The refresh token is wrong.');
    }
    device.refreshToken = randomUUID();
    device.bearerHash = randomUUID();
    device.mustRefresh = false;
    return { refresh_token: device.refreshToken, bearer_hash: device.bearerHash };
  }

  /** An access token tells whose it is, so that a wallet goes on working after this server was started anew. */
  private recall(accessToken: string): Device {
    let record: { user?: unknown; uuid?: unknown; uniqueId?: unknown };
    try {
      record = Object(JSON.parse(Buffer.from(accessToken, 'base64url').toString()));
    } catch {
      throw new Failure(codes.badToken, 'The access token is unknown.');
    }
    const device = {
      user: String(record.user),
      uuid: String(record.uuid),
      uniqueId: String(record.uniqueId),
      usedCounters: new Set<number>(),
      mustRefresh: true,
    };
    this.byAccessToken.set(accessToken, device);
    return device;
  }
}
