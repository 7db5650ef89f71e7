/**
 * Returns the place of the caret after a field has changed the text that was typed. People who type in the middle stay
 * behind the text that they have typed. If their key was refused, they stay in front of the text that hasn't changed.
 */
export function caretIn(text: string, typed: string, caret: number): number {
  const [ahead, behind] = [typed.slice(0, caret), typed.slice(caret)];
  if (behind === '') return text.length;
  if (text.startsWith(ahead) || text.length === typed.length) return caret;
  if (text.endsWith(behind)) return text.length - behind.length;
  // Characters in front of the caret have been removed, such as those between groups of digits.
  let place = 0;
  for (const sign of ahead) if (text[place] === sign) place += 1;
  return place;
}
