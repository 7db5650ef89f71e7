/**
 * The calls of the backend's API, one row each.
 */
import { randomUUID } from 'node:crypto';
import type { Device, Devices } from './devices';
import { Failure } from './failure';

export interface State {
  devices: Devices;
  /** Version of the terms of use. Wallets that agreed to a lower one are asked again. */
  termsVersion: number;
  /** Networks on which tokens can be swapped in a Kiplet, by key. */
  swapNetworks: string;
}

interface Request {
  state: State;
  headers: Record<string, string | string[] | undefined>;
  /** Values of the path's `{name}` places. */
  path: Record<string, string>;
  body: Record<string, unknown>;
}

type Call = { path: string; method: string } & (
  | { open: true; answer(request: Request): object }
  | { open?: false; answer(request: Request & { device: Device }): object }
);

const text = (value: unknown) => (typeof value === 'string' && value !== '' ? value : undefined);

export const calls: Call[] = [
  {
    method: 'POST',
    path: '/add-user',
    open: true,
    answer: () => ({ user: { uuid: randomUUID() }, device: { uuid: randomUUID() } }),
  },
  {
    method: 'POST',
    path: '/activate-device',
    open: true,
    answer({ state, headers, body }) {
      const [, user, device] = String(headers.authorization).match(/^([0-9a-f-]{36})\.([0-9a-f-]{36})$/) ?? [];
      const uniqueId = text(body.uniqueDeviceIdentifier);
      if (!user || !device || !uniqueId || !text(body.devicePlatform)) throw new Failure(400, 'Not a device.');
      return { accessToken: state.devices.activate({ user, uuid: device, uniqueId }, text(body.devicePushToken)) };
    },
  },
  {
    method: 'POST',
    path: '/refresh-token',
    answer: ({ state, device, body }) => state.devices.refresh(device, body.refresh_token),
  },
  {
    method: 'POST',
    path: '/ping',
    answer({ state, device, body }) {
      device.pushToken = text(body.devicePushToken) ?? device.pushToken;
      return {
        auth: {
          user: { name: 'Sandbox user', slug: 'sandbox-user', uuidv4: device.user },
          device: { uuidv4: device.uuid },
        },
        env: { swapNetworks: state.swapNetworks },
        badge: 0,
        tosAndPrivacyPolicyVersion: state.termsVersion,
      };
    },
  },
];
