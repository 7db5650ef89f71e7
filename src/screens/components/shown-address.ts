const hidden = '•'.repeat(32);

/** Dots, where people who look over the shoulder must not learn it. */
export const shownAddress = (address: string, isDiscreet = false): string => (isDiscreet ? hidden : address);
