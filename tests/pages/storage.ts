/**
 * Keeps a copy of what the app has stored, and puts it back. The copy stays in the browser, as some keys can't leave it.
 */
const settled = <Result>(request: IDBRequest<Result>) =>
  new Promise<Result>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

interface Copy {
  names: string[];
  values: unknown[];
  texts: Record<string, string>;
}

/** The table of the app, and the one for the copy. */
async function open(name: 'kelvo' | 'copy'): Promise<IDBObjectStore> {
  const opening = indexedDB.open(name, 1);
  opening.onupgradeneeded = () => opening.result.createObjectStore('entries');
  return (await settled(opening)).transaction('entries', 'readwrite').objectStore('entries');
}

export const storage = {
  async keep(): Promise<void> {
    const entries = await open('kelvo');
    const [names, values] = await Promise.all([settled(entries.getAllKeys()), settled(entries.getAll())]);
    await settled((await open('copy')).put({ names, values, texts: { ...localStorage } }, 'copy'));
  },

  async restore(): Promise<void> {
    const copy: Copy = await settled((await open('copy')).get('copy'));
    const entries = await open('kelvo');
    entries.clear();
    await Promise.all(copy.names.map((name, index) => settled(entries.put(copy.values[index], name))));
    sessionStorage.clear();
    localStorage.clear();
    Object.assign(localStorage, copy.texts);
  },
};

Object.assign(window, { storage });
