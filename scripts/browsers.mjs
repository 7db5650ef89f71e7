/**
 * Where this machine has the browsers for the tests, if it has them.
 */
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const { PATH = '' } = process.env;

/** The file that the variable names, else the first of the programs on the PATH. */
const find = (variable, programs) => {
  const named = process.env[variable];
  const places = named
    ? [named]
    : PATH.split(delimiter).flatMap((folder) => programs.map((name) => join(folder, name)));
  return places.find((file) => existsSync(file));
};

export const findChromium = () => find('CHROMIUM', ['chromium', 'chromium-browser', 'google-chrome']);
export const findFirefox = () => find('FIREFOX', ['firefox-esr', 'firefox']);
