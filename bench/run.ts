/**
 * Prints all benchmarks.
 */
import { measureCodec } from './codec';
import { measureFirstScreen } from './first-screen';
import { print } from './measure';

measureCodec().forEach(print);
(await measureFirstScreen()).forEach(print);
