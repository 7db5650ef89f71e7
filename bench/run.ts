/**
 * Runs all benchmarks, and prints their results.
 */
import { measureCodec } from './codec';
import { measureEvents } from './events';
import { measureFirstAnswer } from './first-answer';
import { measureFirstScreen } from './first-screen';
import { measureHome } from './home';
import { print } from './measure';
import { measureRequests } from './requests';
import { measureSilence } from './silence';
import { measureStorage } from './storage';
import { measureTransactions } from './transactions';

// Each measurement prints its results before the next one starts, so two of them don't compete for
// the processor. An error in one ends the run there: what was printed stays, and the later ones
// don't start.
measureCodec().forEach(print);
measureTransactions().forEach(print);
(await measureFirstScreen()).forEach(print);
(await measureFirstAnswer()).forEach(print);
(await measureHome()).forEach(print);
(await measureEvents()).forEach(print);
(await measureRequests()).forEach(print);
(await measureStorage()).forEach(print);
(await measureSilence()).forEach(print);
