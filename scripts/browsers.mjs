/**
 * Finds the browsers for the tests on this machine.
 */
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const { PATH = '' } = process.env;

/**
 * Returns the file that the environment variable names, or else the first of the programs on the PATH. `undefined` when
 * there is no such file.
 */
const find = (variable, programs) => {
  const named = process.env[variable];
  const places = named
    ? [named]
    : PATH.split(delimiter).flatMap((folder) => programs.map((name) => join(folder, name)));
  return places.find((file) => existsSync(file));
};

export const findChromium = () => find('CHROMIUM', ['chromium', 'chromium-browser', 'google-chrome']);
export const findFirefox = () => find('FIREFOX', ['firefox-esr', 'firefox']);
