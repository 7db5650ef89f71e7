/**
 * The devices that registered, and the check of the token that each of their requests carries:
 * `Bearer ACCESS.COUNTER.DIGEST`, and `.HASH` behind it once the device has refreshed its tokens.
 */
import { createHash, randomUUID } from 'node:crypto';
import { makeToken, readToken, replaceKey } from './access-tokens';
import { Failure } from './failure';

interface Identity {
  user: string;
  uuid: string;
  /** The phone's own identifier, part of the digest of every token. */
  uniqueId: string;
}

export interface Device extends Identity {
  pushToken?: string;
  refreshToken?: string;
  /** Good until the device has shown that it knows the later one: it may have ended before the answer arrived. */
  formerRefreshToken?: string;
  bearerHash?: string;
  usedCounters: Set<number>;
  /** Whom the user has allowed to send sign requests, and since when. */
  grants: Map<string, Date>;
  /** By address, whether the user wants to hear of its transactions. */
  pushAccounts: Map<string, boolean>;
  /** Every call but the refresh is turned away until the device has refreshed its tokens. */
  mustRefresh: boolean;
}

const codes = { badToken: 401, staleToken: 890 };

const bearer = /^Bearer (?<access>[\w-]+)\.(?<counter>\d+)\.(?<digest>[0-9a-f]{64})(?:\.(?<hash>[\w-]+))?$/;

export class Devices {
  /** The one that called last. */
  latest?: Device;
  private readonly byAccessToken = new Map<string, Device>();

  all(): Device[] {
    return [...this.byAccessToken.values()];
  }

  /** Gives the access token. A later server still knows by it whose it is, so wallets go on working. */
  activate(identity: Identity, pushToken?: string): string {
    const accessToken = makeToken(identity);
    this.latest = this.add(accessToken, { ...identity, pushToken, mustRefresh: false });
    return accessToken;
  }

  /** As after a move to another machine: all tokens so far are unknown. */
  forgetAll(): void {
    replaceKey();
    this.byAccessToken.clear();
    this.latest = undefined;
  }

  private add(accessToken: string, known: Omit<Device, 'grants' | 'pushAccounts' | 'usedCounters'>): Device {
    const device = { ...known, usedCounters: new Set<number>(), grants: new Map(), pushAccounts: new Map() };
    this.byAccessToken.set(accessToken, device);
    return device;
  }

  private recall(accessToken: string): Device {
    try {
      return this.add(accessToken, { ...(readToken(accessToken) as Identity), mustRefresh: true });
    } catch {
      throw new Failure(codes.badToken, 'The access token is unknown.');
    }
  }

  authenticate(authorization = '', isRefresh: boolean): Device {
    const { access = '', counter, digest, hash } = authorization.match(bearer)?.groups ?? {};
    const device = this.byAccessToken.get(access) ?? this.recall(access);
    const expected = createHash('sha256').update(`${access}${device.uniqueId}${counter}`).digest('hex');
    if (digest !== expected) throw new Failure(codes.badToken, 'The digest of the token is wrong.');

    const { usedCounters } = device;
    if (usedCounters.has(Number(counter))) throw new Failure(codes.badToken, `The counter ${counter} was used before.`);
    usedCounters.add(Number(counter));
    this.latest = device;
    if (!isRefresh && (device.mustRefresh || hash !== device.bearerHash)) {
      throw new Failure(codes.staleToken, 'The tokens must be refreshed.');
    }
    return device;
  }

  refresh(device: Device, refreshToken: unknown): { refresh_token: string; bearer_hash: string } {
    const known: unknown[] = [device.refreshToken, device.formerRefreshToken];
    if (device.refreshToken !== undefined && !known.includes(refreshToken)) {
      throw new Failure(codes.badToken, 'The refresh token is wrong.');
    }
    if (refreshToken === device.refreshToken) device.formerRefreshToken = device.refreshToken;
    device.refreshToken = randomUUID();
    device.bearerHash = randomUUID();
    device.mustRefresh = false;
    return { refresh_token: device.refreshToken, bearer_hash: device.bearerHash };
  }
}
