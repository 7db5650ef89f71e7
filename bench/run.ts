/**
 * Prints all benchmarks.
 */
import { measureCodec } from './codec';
import { print } from './measure';

measureCodec().forEach(print);
