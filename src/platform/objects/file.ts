/**
 * The database on the disk: an entry for each record and one for the schemas, each encrypted and bound to its place.
 */
import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { bytesToUtf8, managedNonce, utf8ToBytes } from '@noble/ciphers/utils.js';
import { disk } from '#/platform/disk';
import type { PlainRow } from './loading';
import { ObjectId } from './object-id';
import { Row, type Value } from './row';
import type { ObjectSchema } from './schema';

/** What the file says of itself: which version it is and what its records look like. */
export interface Header {
  version: number;
  schemas: ObjectSchema[];
}

/** Without data the entry goes. */
type Entry = [name: string, data: Uint8Array | undefined];

const headerName = 'schema';
const keyBytes = 64;

/** Each start asks for the header twice, first for its version alone. */
let lastRead: { data: unknown; key: Uint8Array; header: Header } | undefined;

export class DatabaseFile {
  constructor(
    private readonly path: string,
    private readonly key: Uint8Array,
  ) {
    if (key.length !== keyBytes) throw new Error('The key of the database has the wrong size.');
  }

  static exists(path: string): boolean {
    return disk.get('rows', `${path}/${headerName}`) !== undefined;
  }

  static delete(path: string): void {
    for (const name of disk.keys('rows')) if (name.startsWith(`${path}/`)) disk.remove('rows', name);
  }

  /** Nothing when there is no file. */
  readHeader(): Header | undefined {
    const data = disk.get('rows', `${this.path}/${headerName}`);
    if (data === undefined) return undefined;
    if (lastRead?.data !== data || lastRead.key !== this.key) {
      const header = this.read(headerName, 'Could not decrypt data') as Header;
      lastRead = { data, key: this.key, header };
    }
    return lastRead.header;
  }

  readRows(): PlainRow[] {
    const prefix = `${this.path}/`;
    return disk
      .keys('rows')
      .filter((name) => name.startsWith(prefix) && name !== prefix + headerName)
      .map((name) => {
        const id = name.slice(prefix.length);
        const [type, values] = this.read(id, 'Could not decrypt data: a record is damaged.') as [
          string,
          PlainRow['values'],
        ];
        return { id: Number(id), type, values };
      })
      .sort((a, b) => a.id - b.id);
  }

  /** Rows that are no longer valid go. */
  save(rows: Row[]): void {
    this.put(rows.map((row) => this.entryOf(row)));
  }

  /** Gives the file other schemas, and these records in place of all that it has. */
  replace(header: Header, rows: Row[]): void {
    const entries: Entry[] = [[headerName, this.encrypt(headerName, header)], ...rows.map((row) => this.entryOf(row))];
    // Only now that all of it is encrypted, which may fail for want of memory.
    DatabaseFile.delete(this.path);
    this.put(entries);
  }

  private put(entries: Entry[]): void {
    for (const [name, data] of entries) {
      if (data) disk.put('rows', `${this.path}/${name}`, data);
      else disk.remove('rows', `${this.path}/${name}`);
    }
  }

  private entryOf({ id, table, values, isValid }: Row): Entry {
    const name = String(id);
    return [name, isValid ? this.encrypt(name, [table.name, plain(values)]) : undefined];
  }

  private read(name: string, failure: string): unknown {
    const data = disk.get('rows', `${this.path}/${name}`);
    try {
      return JSON.parse(bytesToUtf8(this.cipher(name).decrypt(data as Uint8Array)));
    } catch {
      throw new Error(failure);
    }
  }

  private encrypt(name: string, content: unknown): Uint8Array {
    return this.cipher(name).encrypt(utf8ToBytes(JSON.stringify(content)));
  }

  /** Under another name the same bytes don't decrypt, so nobody can exchange records. */
  private cipher(name: string) {
    // The cipher takes half of the key.
    return managedNonce(xchacha20poly1305)(this.key.subarray(0, keyBytes / 2), utf8ToBytes(`${this.path}/${name}`));
  }
}

/** Links and ids as one-member records, which no other value can be. */
function plain(value: Value): unknown {
  if (value instanceof Row) return { $row: value.id };
  if (value instanceof ObjectId) return { $id: value.toHexString() };
  if (Array.isArray(value)) return value.map(plain);
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, plain(item)]));
}
