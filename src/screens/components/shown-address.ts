const hidden = '•'.repeat(32);

/** Returns dots if other people could see the address on the screen. */
export const shownAddress = (address: string, isDiscreet = false): string => (isDiscreet ? hidden : address);
