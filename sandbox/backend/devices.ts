/**
 * The registered devices, and the check of their tokens. Each request has a token of its own: `Bearer
 * ACCESS.COUNTER.DIGEST`. After the device has refreshed its tokens, `.HASH` follows.
 */
import { createHash, randomUUID } from 'node:crypto';
import { makeToken, readToken, replaceKey } from './access-tokens';
import { Failure } from './failure';

interface Identity {
  user: string;
  uuid: string;
  /** An id that the device has chosen. The digest of every token depends on it. */
  uniqueId: string;
}

export interface Device extends Identity {
  pushToken?: string;
  refreshToken?: string;
  /** Stays valid until the device has used the new one, because the answer with the new one may have got lost. */
  formerRefreshToken?: string;
  bearerHash?: string;
  usedCounters: Set<number>;
  /** The apps that may send sign requests to the user, with the date of the permission. */
  grants: Map<string, Date>;
  /** For each address, whether the user wants push messages about it. */
  pushAccounts: Map<string, boolean>;
  /** `true` if the device must refresh its tokens before any other call. */
  mustRefresh: boolean;
}

const codes = { badToken: 401, staleToken: 890 };

const bearer = /^Bearer (?<access>[\w-]+)\.(?<counter>\d+)\.(?<digest>[0-9a-f]{64})(?:\.(?<hash>[\w-]+))?$/;

export class Devices {
  /** The device that has sent the last request. */
  latest?: Device;
  private readonly byAccessToken = new Map<string, Device>();

  all(): Device[] {
    return [...this.byAccessToken.values()];
  }

  /**
   * Registers a device and returns its access token. The token contains the identity, so it still works after a restart
   * of the server.
   */
  activate(identity: Identity, pushToken?: string): string {
    const accessToken = makeToken(identity);
    this.latest = this.add(accessToken, { ...identity, pushToken, mustRefresh: false });
    return accessToken;
  }

  /** Makes all tokens unknown, as if the backend had moved to another machine. */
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
