/**
 * The texts of pages that people only read. Pages inside the wallet have no heading, because its header shows their
 * title.
 */
export const terms = `<p>These are the terms of the sandbox that runs on your own machine. They stand in for the real ones while you try Kelvo.</p>
<h2>Your keys are yours</h2>
<p>Kelvo keeps your keys on this device, encrypted with your passcode. Nobody else has a copy: not us, not anyone. If you lose
your keys and your passcode, nobody can bring your accounts back.</p>
<h2>Transactions are final</h2>
<p>What you sign and send can't be taken back. Read what Kelvo shows you before you slide to accept.</p>
<h2>What we know about you</h2>
<p>The backend knows an identifier of this device, the language and currency that you chose, and the addresses that you ask it
about. It never sees a key or a passcode.</p>
<h2>No advice</h2>
<p>Prices and names of tokens are shown as they reach us. They are no recommendation to buy or sell.</p>
<h2>Changes</h2>
<p>When these terms change, Kelvo asks you again.</p>`;

/**
 * `read` in index.ts puts this text into the page as it is, so it must be valid HTML, with special
 * characters written as entities.
 */
export const changes = `<h2>A ledger on your own machine</h2>
<p>Kelvo comes with a small ledger and a demo shop. Nothing there costs real money, so try whatever you like.</p>
<h2>You see what you sign</h2>
<p>Every request is shown in plain words first. What you read is what reaches the ledger.</p>`;

export const credits = `<p>Kelvo is built on the work of many people who gave it away: React and react-native-web, the noble and scure cryptography
libraries, bignumber.js, Day.js, Fuse.js, the fonts Figtree and Ubuntu Mono, and the Lucide icons. Thank you.</p>`;

/**
 * The keys are the last part of the path: "/redir/faq/security-hardware" shows the first text
 * alone. A key may hold only letters, digits, underscores and hyphens, because the pattern in
 * index.ts captures nothing else. Each text has its own h1, as it can be a whole page.
 */
export const questions: Record<string, string> = {
  'security-hardware': `<h1>Is my phone safe enough?</h1>
<p>Kelvo keeps your keys in the part of your phone that was built for secrets. A phone whose protection was removed can't
promise that: other apps may read along. Use such a phone for small amounts only.</p>`,
  'account-signing-password': `<h1>A passphrase for an account</h1>
<p>An account can have a passphrase of its own, beside the app's passcode. Kelvo asks for it at every signature. Nobody can
reset it: write it down, and keep it apart from your phone.</p>`,
};

/**
 * On the common page, the questions rank below its heading. Replacing "h1>" changes opening and
 * closing tags alike, but only as long as the h1 has no attributes: in an opening tag with a
 * class, the text "h1>" wouldn't occur. The common heading is outside the replaced part and stays
 * an h1. New entries in `questions` appear here by themselves, in the order of their declaration.
 */
export const allQuestions = `<h1>Questions and answers</h1>${Object.values(questions).join('').replaceAll('h1>', 'h2>')}`;
