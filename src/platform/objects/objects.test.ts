/*
 * Exercises the object database through its public functions, on a disk held in memory. Setup
 * before each test opens that disk and a database at one fixed path, and the cleanup deletes the
 * database by the same path. Tests change records inside writes, then look at the live objects, at
 * a reopened database that has to rebuild its records from the stored rows, or at both. Some go
 * below the database and count, read or alter the bytes in `rows`, to check undoing, encryption
 * and repair.
 */
import { isDeepStrictEqual } from 'node:util';
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { disk, openMemoryDisk } from '#/platform/disk';
import {
  type Collection,
  closeDatabase,
  type Database,
  deleteDatabase,
  type List,
  ObjectId,
  type ObjectSchema,
  openDatabase,
  StoredObject,
  schemaVersionOf,
} from './index';

class Shelf extends StoredObject {
  static readonly schema: ObjectSchema = {
    name: 'Shelf',
    primaryKey: 'id',
    properties: {
      id: 'string',
      books: { type: 'list', objectType: 'Book' },
      first: { type: 'object', objectType: 'Book' },
      next: { type: 'object', objectType: 'Shelf' },
    },
  };
  /**
   * `declare` keeps these from becoming real class fields. An own property on the instance would
   * hide the getter and setter that `defineFields` puts on the prototype.
   */
  declare id: string;
  declare books: List<Book>;
  declare first?: Book;
  declare next?: Shelf;
}

class Book extends StoredObject {
  static readonly schema: ObjectSchema = {
    name: 'Book',
    primaryKey: 'title',
    properties: {
      title: 'string',
      pages: { type: 'int', default: 1 },
      bought: { type: 'date', default: () => new Date(5) },
      note: { type: 'string', optional: true },
      code: { type: 'objectId', default: () => new ObjectId() },
      facts: { type: 'dictionary', objectType: 'mixed', optional: true },
      shelves: { type: 'linkingObjects', objectType: 'Shelf', property: 'books' },
    },
  };
  declare title: string;
  declare pages: number;
  declare bought: Date;
  declare note?: string;
  declare code: ObjectId;
  declare facts?: Record<string, unknown>;
  declare shelves: Collection<Shelf>;
}

const path = 'test.db';
const key = new Uint8Array(64).fill(1);
const openIt = (version = 1) => openDatabase({ path, key, schemas: [Shelf, Book], version });
/**
 * Forces the next reads to come from the disk instead of memory. It doesn't assign `database`, so
 * that variable and the objects read through it still belong to the closed database.
 */
const reopen = () => {
  closeDatabase(path);
  return openIt();
};
let database: Database;

beforeEach(() => {
  openMemoryDisk();
  database = openIt();
});
afterEach(() => deleteDatabase(path));

/**
 * Runs a write of its own, so it can't be called inside another write. Entries in `more` win over
 * `title`, which lets a test pass an undefined key.
 */
const add = (title: string, more: object = {}) => database.write(() => database.create(Book, { title, ...more }));

test('reads records back as they were written, in the order of their creation', () => {
  const code = new ObjectId();
  add('B', { pages: 3, code, facts: { a: 1, b: 'x', c: undefined } });
  add('A');
  // The plain record makes a new book, while the spread objects become links to existing ones. C
  // is made last but stands first, so the list must keep its own order and not that of creation.
  database.write(() =>
    database.create(Shelf, { id: 's', books: [{ title: 'C', note: 'new' }, ...database.objects(Book)] }),
  );
  const shelf = reopen().objectForPrimaryKey(Shelf, 's');
  expect(shelf?.books.map(({ title }) => title)).toEqual(['C', 'B', 'A']);
  const book = shelf?.books[1];
  expect(book).toMatchObject({ pages: 3, bought: new Date(5), facts: { a: 1, b: 'x' }, note: undefined });
  expect(book?.code.equals(code)).toBe(true);
  // `toBe` asks for the same instance: a row makes its object once, so the way back through
  // `shelves` must end at the shelf we started from.
  expect(book?.shelves[0]).toBe(shelf);
  expect(JSON.parse(JSON.stringify(shelf))).toMatchObject({ id: 's', books: [{ title: 'C' }, {}, {}] });
});

test('objects and lists show later changes, while a loop keeps to the records at its start', () => {
  const [a, b] = [add('a', { pages: 2 }), add('b', { pages: 1 })];
  const thin = database.matching(Book, { pages: 1 });
  expect([...thin]).toEqual([b]);
  database.write(() => {
    a.pages = 1;
    // The change counts before the write ends: `a` goes from 2 pages to 1, so the collection grows
    // from one record to two.
    expect(thin.length).toBe(2);
  });
  expect(database.objects(Book).sorted('title')[0]).toBe(a);
  database.write(() => {
    // Deleting shrinks the live collection during the loop. If the loop followed it, it would skip
    // records, and `thin` would not be empty below.
    for (const book of database.objects(Book)) database.delete(book);
  });
  expect([thin.isEmpty(), a.isValid(), a.title]).toEqual([true, false, 'a']);
  expect(() => database.write(() => Object.assign(a, { pages: 3 }))).toThrow('deleted');
});

test('sorting keeps the order of records with equal dates', () => {
  // These titles are neither ascending nor descending, and all four get the default date 5. Only a
  // stable sort returns them like this, after the record with date 4 that was added last.
  const titles = ['c', 'a', 'd', 'b'];
  for (const title of titles) add(title);
  add('first', { bought: new Date(4) });
  expect(
    database
      .objects(Book)
      .sorted('bought')
      .map(({ title }) => title),
  ).toEqual(['first', ...titles]);
});

test('a deep comparison tells records apart, and writing to an unknown field throws', () => {
  const [a, b] = [add('a', { pages: 2 }), add('b', { pages: 2 })];
  // The fields are accessors on the prototype and the rows live in a WeakMap, so the comparison
  // sees just `rowNumber`. Without it, two different records would count as equal.
  expect(a).not.toEqual(b);
  expect(isDeepStrictEqual([a], [b])).toBe(false);
  expect([a, b]).toEqual([...database.objects(Book)]);

  // Each function runs in its own write and must throw. The last one spreads a record, which
  // copies the own `rowNumber` but none of the fields, so the error has to point to `toJSON`
  // instead.
  const refused: [() => unknown, string][] = [
    [() => database.create(Book, { title: 'c', page: 3 }), 'Book has no field page'],
    [() => database.create(Shelf, { id: 's', books: [{ title: 'c', page: 3 }] }), 'Book has no field page'],
    [() => database.create(Book, { title: 'a', shelves: [] }, 'update'), 'read only'],
    [() => Object.assign(a, { page: 3 }), 'page'],
    [() => database.create(Book, { ...a, title: 'c' }), 'toJSON'],
  ];
  for (const [work, message] of refused) expect(() => database.write(work)).toThrow(message);
  const copy = database.write(() => database.create(Book, { ...a.toJSON(), title: 'c' }));
  expect(copy).toMatchObject({ title: 'c', pages: 2, code: a.code });
});

test('the plain copy stops where a link leads back', () => {
  const shelf = database.write(() => database.create(Shelf, { id: 'a', next: { id: 'b' } }));
  // Closes the loop a, b, a. While a is being copied, b finds it under way and yields undefined
  // for `next`, which JSON then drops.
  database.write(() => Object.assign(shelf.next as Shelf, { next: shelf }));
  expect(JSON.parse(JSON.stringify(shelf))).toEqual({ id: 'a', books: [], next: { id: 'b', books: [] } });
});

test('a failed write changes nothing', () => {
  add('older');
  // The book stands between two others so that undoing its deletion has to restore its place too.
  // Adding it back at the end would give older, newer, kept.
  const book = add('kept');
  add('newer');
  const shelf = database.write(() => database.create(Shelf, { id: 's', books: [book], first: book }));
  const before = disk.keys('rows').length;
  expect(() =>
    database.write(() => {
      database.create(Book, { title: 'lost' });
      book.pages = 9;
      database.delete(book);
      throw new Error('changed my mind');
    }),
  ).toThrow('changed my mind');
  expect([book.pages, book.isValid(), shelf.first]).toEqual([1, true, book]);
  expect(database.objects(Book).map(({ title }) => title)).toEqual(['older', 'kept', 'newer']);
  expect(disk.keys('rows')).toHaveLength(before);
});

test('links to a deleted record become empty', () => {
  const book = add('gone');
  const shelf = database.write(() => database.create(Shelf, { id: 's', books: [book], first: book }));
  // Counts links, not records: the one shelf links to the book twice, from its list and from
  // `first`.
  expect(database.linkingObjectsCount(book)).toBe(2);
  database.write(() => database.delete(book));
  expect([shelf.books.length, shelf.first]).toEqual([0, undefined]);
  expect(reopen().objectForPrimaryKey(Shelf, 's')?.books.length).toBe(0);
});

describe('creating records', () => {
  test('updates only the given fields', () => {
    const book = add('a', { pages: 5, note: 'x' });
    // Null and undefined differ here: null empties the optional `note`, while undefined counts as
    // not given and leaves `pages` at 5.
    const again = database.write(() => database.create(Book, { title: 'a', note: null, pages: undefined }, 'update'));
    expect([again, book.pages, book.note]).toEqual([book, 5, undefined]);
    expect(() => add('a')).toThrow('this key already');
  });

  test.each<[object]>([
    [{ pages: 1.5 }],
    [{ pages: 'secret' }],
    [{ pages: null }],
    [{ bought: 5 }],
    [{ title: undefined }],
  ])('refuses %j', (values) => {
    expect(() => add('b', values)).toThrow(TypeError);
    // Passes although the call throws, because it only demands that the message doesn't contain
    // the refused value. Values may be secrets.
    expect(() => add('b', values)).not.toThrow(/secret/);
    expect(database.objects(Book).isEmpty()).toBe(true);
  });

  test('leaves no half-made record when the write continues after an error', () => {
    database.write(() => {
      // The error is caught inside the write, so the write itself succeeds and undoes nothing.
      // `create` must leave no trace on its own.
      expect(() => database.create(Book, { title: 'half', pages: 'many' })).toThrow(TypeError);
    });
    expect(database.objects(Book).isEmpty()).toBe(true);
  });

  test('links only to records of the right kind in the same database', () => {
    // `closed` keeps the first database reachable after `database` is replaced below. `book`
    // belongs to it as well, so the new database must refuse the link.
    const [shelf, book, closed] = [database.write(() => database.create(Shelf, { id: 's' })), add('a'), database];
    const give = (values: object) => () => database.write(() => Object.assign(shelf, values));
    expect(give({ first: shelf })).toThrow('no Book');
    expect(give({ books: [null] })).toThrow(TypeError);
    database = reopen();
    expect(() => database.write(() => database.create(Shelf, { id: 't', first: book }))).toThrow('open database');
    expect(() => closed.write(() => {})).toThrow('closed');
  });

  test('keeps keys unique, also when they change later', () => {
    const [a] = [add('a'), add('b')];
    expect(() => database.write(() => Object.assign(a, { title: 'b' }))).toThrow('same key');
    database.write(() => Object.assign(a, { title: 'c' }));
    // Lookups use a map from keys to rows that is built on first use. It must be dropped when a
    // key changes, or "a" would still find the record and "c" would not.
    expect(['a', 'b', 'c'].map((title) => database.objectForPrimaryKey(Book, title)?.title)).toEqual([
      undefined,
      'b',
      'c',
    ]);
  });

  test('works only within a write', () => {
    expect(() => database.create(Book, { title: 'x' })).toThrow('within a write');
    const book = add('x');
    expect(() => Object.assign(book, { pages: 2 })).toThrow('within a write');
    expect(() => database.write(() => database.write(() => {}))).toThrow('under way');
  });
});

describe('a new version of the schemas', () => {
  // Moves the primary key to `code`, changes the kinds of `code` and `pages`, and adds `lent`
  // without a default.
  const next: ObjectSchema = {
    name: 'Book',
    primaryKey: 'code',
    properties: { title: 'string', code: 'string', pages: { type: 'string', default: 'many' }, lent: 'bool' },
  };
  const shelves: ObjectSchema = { ...Shelf.schema, properties: { ...Shelf.schema.properties } };
  const migrate = (step: (before: Database, after: Database) => void) => {
    closeDatabase(path);
    return openDatabase({ path, key, schemas: [next, shelves], version: 2, migration: step });
  };

  test('migrates old records with their links, and fills new fields', () => {
    const book = add('a', { pages: 7 });
    database.write(() => database.create(Shelf, { id: 's', first: book }));
    const after = migrate((before, now) => {
      expect(before.objects('Book')[0]?.pages).toBe(7);
      for (const each of now.objects('Book')) each.code = `${each.title}-1`;
      expect(() => before.write(() => before.create('Book', { title: 'x' }))).toThrow('read only');
    });
    // The old number 7 doesn't fit the new kind of `pages`, so the default takes its place. `lent`
    // has no default and gets the zero value of its kind, false.
    expect(after.objects('Book')[0]).toMatchObject({ title: 'a', code: 'a-1', pages: 'many', lent: false });
    expect(after.objects('Shelf')[0]?.first).toMatchObject({ code: 'a-1' });
    expect(schemaVersionOf(path, key)).toBe(2);
    expect(() => openIt()).toThrow('newer version');
  });

  test('deletes the records of removed kinds', () => {
    add('old');
    database.write(() => database.create(Shelf, { id: 's' }));
    closeDatabase(path);
    openDatabase({ path, key, schemas: [Shelf], version: 2 });
    // One row is left for the shelf and one for the schemas, so the book's row is gone from the
    // disk, not just hidden.
    expect(disk.keys('rows')).toHaveLength(2);
    closeDatabase(path);
    expect(openIt(3).objects(Book).isEmpty()).toBe(true);
  });

  test('leaves the file unchanged when the migration fails', () => {
    add('a');
    add('b');
    // The step sets no codes, so both books start with the same value in the new key field. A
    // single book would not clash.
    expect(() => migrate(() => {})).toThrow('same key');
    expect(schemaVersionOf(path, key)).toBe(1);
    expect(reopen().objects(Book).length).toBe(2);
  });
});

test('keeps long values, also after changes of other fields', () => {
  const [note, facts] = ['long '.repeat(500), { about: 'long '.repeat(500) }];
  add('a', { note, facts });
  const [book] = reopen().objects(Book);
  // The database is still open, so `openIt` must return that same one: `book` can only be changed
  // within a write of its own database.
  openIt().write(() => Object.assign(book ?? {}, { pages: 2 }));
  expect(reopen().objects(Book)[0]).toMatchObject({ note, facts, pages: 2 });
});

test('a new file contains nothing of a deleted one', () => {
  const book = add('old');
  deleteDatabase(path);
  // Code that doesn't know about the deletion goes on writing.
  database.write(() => Object.assign(book, { pages: 2 }));
  expect(openIt().objects(Book).isEmpty()).toBe(true);
  expect(disk.keys('rows')).toHaveLength(1);
});

test('tells a wrong key from damaged records, and writes nothing readable', () => {
  add('visible title');
  // A row is either one byte array or a list of them, and `flatMap` brings both to one level.
  // Latin-1 then maps each byte to one character, so unencrypted text would show.
  const data = disk.keys('rows').flatMap((name) => disk.get('rows', name) as Uint8Array | Uint8Array[]);
  const content = data.map((bytes) => Buffer.from(bytes).toString('latin1'));
  expect(content.join()).not.toMatch(/visible|title|Book/);
  closeDatabase(path);
  expect(() => schemaVersionOf(path, new Uint8Array(64))).toThrow('Could not decrypt data');
  const [row = ''] = disk.keys('rows').filter((name) => !name.endsWith('schema'));
  disk.put(
    'rows',
    row,
    (disk.get('rows', row) as Uint8Array).map((byte) => byte ^ 1),
  );
  expect(() => openIt()).toThrow('Could not decrypt data: a record is damaged');
});

test('finds a damaged long value before it is used', () => {
  add('a', { note: 'long '.repeat(500) });
  expect(() => reopen().check()).not.toThrow();
  // Rows with long values are lists of parts, but so is the schema row, which is therefore
  // excluded. Only the second part is altered below, and the record itself stays intact.
  const name = disk.keys('rows').find((row) => Array.isArray(disk.get('rows', row)) && !row.endsWith('schema')) ?? '';
  const [record, note] = disk.get('rows', name) as [Uint8Array, Uint8Array];
  disk.put('rows', name, [record, note.map((byte) => byte ^ 1)]);
  expect(() => reopen().check()).toThrow('Could not decrypt data: a record is damaged');
});

test('repairs damaged schemas while the file is open, so that the next version can read them', () => {
  add('a');
  const name = disk.keys('rows').find((row) => row.endsWith('schema')) ?? '';
  const [version, schemas] = disk.get('rows', name) as [Uint8Array, Uint8Array];
  // Leaves the version part readable, so the file still opens at version 1. Opening it as version
  // 2 needs the old schemas, which must be whole again by then.
  disk.put('rows', name, [version, schemas.map((byte) => byte ^ 1)]);
  reopen().check();
  closeDatabase(path);
  expect(openIt(2).objects(Book)).toHaveLength(1);
});
