/**
 * The file of a database: one entry for the schemas and one for each record. Every entry is encrypted, and can only be
 * decrypted under its own name.
 *
 * Each start reads all records, and decrypting takes time. Long values therefore have entries of their own, which are
 * decrypted when they are first used.
 */
import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { bytesToUtf8, managedNonce, utf8ToBytes } from '@noble/ciphers/utils.js';
import { disk } from '#/platform/disk';
import { addLater, type PlainRow } from './loading';
import { ObjectId } from './object-id';
import { Row, type StoredValue } from './row';
import type { ObjectSchema } from './schema';

/** The version of the file, and the schemas of its records. */
export interface FileHeader {
  version: number;
  schemas: ObjectSchema[];
}

/** Without data, the entry is deleted. */
type Entry = [name: string, data: Uint8Array | Uint8Array[] | undefined];

const [headerName, schemasName] = ['schema', 'schema/all'];
const keyBytes = 64;
const damaged = 'Could not decrypt data: a record is damaged.';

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

  /** Returns `undefined` if there is no file. */
  readHeader(): FileHeader | undefined {
    const data = disk.get('rows', `${this.path}/${headerName}`);
    if (data === undefined) return undefined;
    const [version, schemas] = [data].flat();
    const header = this.decrypt(headerName, version, 'Could not decrypt data') as FileHeader;
    if (schemas) addLater(header, 'schemas', () => this.decrypt(schemasName, schemas, damaged));
    return header;
  }

  readRows(): PlainRow[] {
    const prefix = `${this.path}/`;
    return disk
      .keys('rows')
      .filter((name) => name.startsWith(prefix) && name !== prefix + headerName)
      .map((name) => {
        const id = name.slice(prefix.length);
        const [record, ...parts] = [disk.get('rows', name)].flat();
        const [type, values, long = []] = this.decrypt(id, record, damaged) as [string, PlainRow['values'], string[]?];
        for (const [index, field] of long.entries()) {
          addLater(values, field, () => this.decrypt(`${id}/${field}`, parts[index], damaged));
        }
        return { id: Number(id), type, values };
      })
      .sort((a, b) => a.id - b.id);
  }

  /** Saves the rows, and deletes the entries of those that are no longer valid. */
  save(rows: Row[]): void {
    this.put(rows.map((row) => this.entryOf(row)));
  }

  /** Replaces the schemas and all records of the file. */
  replace(header: FileHeader, rows: Row[]): void {
    const entries = [this.entryOfHeader(header), ...rows.map((row) => this.entryOf(row))];
    // Delete the old entries only after everything is encrypted: encryption can fail if there is too little memory.
    DatabaseFile.delete(this.path);
    this.put(entries);
  }

  /**
   * Writes the schemas again if they are damaged. The code that opened the file knows them, and the next version will
   * need them.
   */
  mendSchemas(header: FileHeader): void {
    try {
      Object.values(this.readHeader() ?? {});
    } catch {
      this.put([this.entryOfHeader(header)]);
    }
  }

  private entryOfHeader({ version, schemas }: FileHeader): Entry {
    return [headerName, [this.encrypt(headerName, { version }), this.encrypt(schemasName, schemas)]];
  }

  private put(entries: Entry[]): void {
    for (const [name, data] of entries) {
      if (data) disk.put('rows', `${this.path}/${name}`, data);
      else disk.remove('rows', `${this.path}/${name}`);
    }
  }

  private entryOf({ id, table, values, isValid }: Row): Entry {
    const name = String(id);
    if (!isValid) return [name, undefined];
    const record = plain(values) as PlainRow['values'];
    const long = Object.keys(record).filter((field) => isLong(record[field]));
    const parts = long.map((field) => this.encrypt(`${name}/${field}`, record[field]));
    for (const field of long) delete record[field];
    const rest = this.encrypt(name, [table.name, record, long]);
    return [name, long.length === 0 ? rest : [rest, ...parts]];
  }

  private decrypt(name: string, data: unknown, failure: string): unknown {
    try {
      return JSON.parse(bytesToUtf8(this.cipher(name).decrypt(data as Uint8Array)));
    } catch {
      throw new Error(failure);
    }
  }

  private encrypt(name: string, content: unknown): Uint8Array {
    return this.cipher(name).encrypt(utf8ToBytes(JSON.stringify(content)));
  }

  /** An entry can't be decrypted under another name, so nobody can exchange two records. */
  private cipher(name: string) {
    // The cipher uses half of the key.
    return managedNonce(xchacha20poly1305)(this.key.subarray(0, keyBytes / 2), utf8ToBytes(`${this.path}/${name}`));
  }
}

const isLong = (value: unknown) => JSON.stringify(value).length > 1000;

/** Writes links and ids as objects with one member. No other value looks like that. */
function plain(value: StoredValue): unknown {
  if (value instanceof Row) return { $row: value.id };
  if (value instanceof ObjectId) return { $id: value.toHexString() };
  if (Array.isArray(value)) return value.map(plain);
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, plain(item)]));
}
