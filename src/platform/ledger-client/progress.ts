/**
 * Knows how far the ledgers of a network can have come by now. A signature counts until a certain ledger, so a node that
 * tells a ledger of the far future would get one that it can use years later.
 */

/**
 * Some networks are faster for a moment, because somebody closes their ledgers by hand. So this many more are possible.
 */
const SPARE_LEDGERS = 1000;
const HOUR_MS = 60 * 60 * 1000;

export class Progress {
  private newest = 0;
  /** The highest index that was possible at the time `at`. The first ledger of all can't be checked. */
  private highest = Number.POSITIVE_INFINITY;
  private at = 0;
  private keptAt = 0;

  /** `place` is where the progress is kept until the next start. */
  constructor(
    readonly hosts: string[],
    private readonly place?: string,
  ) {
    const { hosts: former, ...kept } = readKept(place);
    if (isSameNetwork(hosts, former)) Object.assign(this, kept);
  }

  /**
   * Returns the index that a node has told, or a lower one if no ledger can have that index yet: each takes at least a
   * second. `age` is that of the ledger, in seconds.
   */
  limit(index: number, age: number): number {
    const passed = (Date.now() - this.at) / 1000;
    this.at = Date.now();
    // If the clock of the device was set back, nobody knows how much time has passed.
    this.highest = passed < 0 ? Number.POSITIVE_INFINITY : this.highest + passed;
    // Ledgers that are told one by one may come as fast as they like.
    if (index === this.newest + 1) this.highest += 1;
    if (index > this.highest) return Math.floor(this.highest);
    // A lower index says nothing about other nodes: this one may be late, or the network has begun again.
    if (index >= this.newest) {
      this.newest = index;
      this.highest = Math.min(this.highest, index + age + SPARE_LEDGERS);
      this.keep();
    }
    return index;
  }

  private keep(): void {
    if (!this.place || Math.abs(this.at - this.keptAt) < HOUR_MS) return;
    this.keptAt = this.at;
    const { hosts, newest, highest, at } = this;
    try {
      localStorage.setItem(this.place, JSON.stringify({ hosts, newest, highest, at }));
    } catch {
      // Without this storage, as in unit tests, the next start begins anew.
    }
  }
}

function readKept(place?: string): { hosts?: string[] } {
  try {
    return JSON.parse((place && localStorage.getItem(place)) || '{}');
  } catch {
    return {};
  }
}

/** If a network has got other nodes only, it may be another one with the same number, such as a sandbox. */
const isSameNetwork = (hosts: string[], former: string[] = []) => hosts.some((host) => former.includes(host));

const hostOf = (url: string): string => (URL.canParse(url) ? new URL(url).host : url);

/** By the number of the network. People may choose another node, or another network for a while. */
export const progresses = new Map<number, Progress>();

export function progressOf(urls: string[], networkId?: number): Progress {
  const hosts = urls.map(hostOf);
  // Without a number, nobody can say which nodes belong together.
  if (networkId === undefined) return new Progress(hosts);
  const known = progresses.get(networkId);
  if (known && isSameNetwork(hosts, known.hosts)) return known;
  const progress = new Progress(hosts, `kelvo:ledger-${networkId}`);
  progresses.set(networkId, progress);
  return progress;
}
