/**
 * Where the caret stands once a field shows another text than was typed. Someone who types in the middle stays behind what
 * they have typed, or in front of what hasn't changed where their key was refused.
 */
export function caretIn(text: string, typed: string, caret: number): number {
  const [ahead, behind] = [typed.slice(0, caret), typed.slice(caret)];
  if (behind === '') return text.length;
  if (text.startsWith(ahead) || text.length === typed.length) return caret;
  if (text.endsWith(behind)) return text.length - behind.length;
  // Signs have gone from what is ahead of it, such as those between groups of digits.
  let place = 0;
  for (const sign of ahead) if (text[place] === sign) place += 1;
  return place;
}
