/**
 * Prints all benchmarks.
 */
import { measureCodec } from './codec';
import { measureFirstScreen } from './first-screen';
import { print } from './measure';
import { measureStorage } from './storage';

measureCodec().forEach(print);
(await measureFirstScreen()).forEach(print);
(await measureStorage()).forEach(print);
