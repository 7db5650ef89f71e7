/**
 * The database on the disk: an entry for each record and one for the schemas, each encrypted and bound to its place.
 */
import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { bytesToUtf8, hexToBytes, managedNonce, utf8ToBytes } from '@noble/ciphers/utils.js';
import { disk } from '#/platform/disk';
import { ObjectId } from './object-id';
import { Row, type Value } from './row';
import type { ObjectSchema } from './schema';

/** What the file says of itself: which version it is and what its records look like. */
export interface Header {
  version: number;
  schemas: ObjectSchema[];
}

/** A record with the numbers of others in place of its links. */
export interface PlainRow {
  id: number;
  type: string;
  values: Record<string, unknown>;
}

const headerName = 'schema';

export class DatabaseFile {
  private readonly key: Uint8Array;

  constructor(
    private readonly path: string,
    /** 64 bytes in hex. */
    key: string,
  ) {
    const bytes = hexToBytes(key);
    if (bytes.length !== 64) throw new Error('The key of the database has the wrong size.');
    this.key = bytes.subarray(0, 32);
  }

  static exists(path: string): boolean {
    return disk.get('rows', `${path}/${headerName}`) !== undefined;
  }

  static delete(path: string): void {
    for (const name of disk.keys('rows')) if (name.startsWith(`${path}/`)) disk.remove('rows', name);
  }

  /** Nothing when there is no file. */
  readHeader(): Header | undefined {
    return DatabaseFile.exists(this.path) ? (this.read(headerName, 'Could not decrypt data') as Header) : undefined;
  }

  writeHeader(header: Header): void {
    this.write(headerName, header);
  }

  readRows(): PlainRow[] {
    const prefix = `${this.path}/`;
    return disk
      .keys('rows')
      .filter((name) => name.startsWith(prefix) && name !== prefix + headerName)
      .map((name) => {
        const id = name.slice(prefix.length);
        const [type, values] = this.read(id, 'A record of the database is damaged.') as [string, PlainRow['values']];
        return { id: Number(id), type, values };
      })
      .sort((a, b) => a.id - b.id);
  }

  writeRow({ id, owner, values }: Row): void {
    this.write(String(id), [owner.name, plain(values)]);
  }

  deleteRow({ id }: Row): void {
    disk.remove('rows', `${this.path}/${id}`);
  }

  private read(name: string, failure: string): unknown {
    const data = disk.get('rows', `${this.path}/${name}`);
    try {
      return JSON.parse(bytesToUtf8(this.cipher(name).decrypt(data as Uint8Array)));
    } catch {
      throw new Error(failure);
    }
  }

  private write(name: string, content: unknown): void {
    disk.put('rows', `${this.path}/${name}`, this.cipher(name).encrypt(utf8ToBytes(JSON.stringify(content))));
  }

  /** Under another name the same bytes don't decrypt, so nobody can exchange records. */
  private cipher(name: string) {
    return managedNonce(xchacha20poly1305)(this.key, utf8ToBytes(`${this.path}/${name}`));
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

/** Links to records that are gone, or not read, are empty. */
export function revive(value: unknown, rows: ReadonlyMap<number, Row>): Value {
  if (Array.isArray(value)) {
    const items = value.map((item) => revive(item, rows));
    return items.filter((item, index) => item !== null || value[index] === null);
  }
  if (typeof value !== 'object' || value === null) return value as Value;
  const { $row, $id } = value as { $row?: number; $id?: string };
  if ($row !== undefined) return rows.get($row) ?? null;
  if ($id !== undefined) return new ObjectId($id);
  return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, revive(item, rows)]));
}
