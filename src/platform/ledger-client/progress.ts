/**
 * Knows how far the ledgers of a network can have come by now. A signature counts until a certain ledger, so a node that
 * tells a ledger of the far future would get one that it can use years later.
 */

/**
 * Some networks are faster for a while, because somebody closes their ledgers by hand. So this many more are possible.
 */
const SPARE_LEDGERS = 10_000;
const HOUR_MS = 60 * 60 * 1000;
/**
 * If nodes have told nothing but impossible ledgers for this long, what was known before is wrong: the very first node
 * may have belonged to another network. Otherwise nobody could sign there for years.
 */
const LONGEST_DOUBT_MS = 24 * HOUR_MS;

export class Progress {
  private newest = 0;
  /** The highest index that was possible at the time `at`. The first ledger of all can't be checked. */
  private highest = Number.POSITIVE_INFINITY;
  private at = 0;
  /** When the first of the impossible ledgers was told, or 0 if the last one was possible. */
  private doubtedAt = 0;
  private keptAt = 0;

  /** `place` is where the progress is kept until the next start. */
  constructor(
    readonly hosts: string[],
    private readonly place?: string,
  ) {
    const { hosts: former, ...kept } = readKept(place);
    // JSON has no infinite numbers, so a record with one has become useless.
    if (isSameNetwork(hosts, former) && Object.values(kept).every(Number.isFinite)) Object.assign(this, kept);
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
    if (index > this.highest) {
      this.doubt(this.doubtedAt || this.at);
      if (this.at - this.doubtedAt < LONGEST_DOUBT_MS) return Math.floor(this.highest);
      this.highest = Number.POSITIVE_INFINITY;
    }
    // A lower index says nothing about other nodes: this one may be late, or the network has begun again.
    if (index >= this.newest) {
      this.newest = index;
      this.highest = Math.min(this.highest, index + age + SPARE_LEDGERS);
      if (Math.abs(this.at - this.keptAt) >= HOUR_MS) this.keep();
    }
    this.doubt(0);
    return index;
  }

  private doubt(since: number): void {
    if (since === this.doubtedAt) return;
    this.doubtedAt = since;
    this.keep();
  }

  private keep(): void {
    if (!this.place) return;
    this.keptAt = this.at;
    const { hosts, newest, highest, at, doubtedAt } = this;
    try {
      localStorage.setItem(this.place, JSON.stringify({ hosts, newest, highest, at, doubtedAt }));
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
