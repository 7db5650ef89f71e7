/*
 * Draws the row and its box. Checking changes only colours, so nothing moves. Inside the borders,
 * 23 - 2 * 3 = 17 remain for the tick of 12.
 */
import { StyleService } from '#/app/theme';

export const styles = StyleService.create({
  row: { width: '100%', flexDirection: 'row', alignItems: 'center', padding: 20, borderRadius: 12 },
  box: {
    width: 23,
    height: 23,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 5,
    borderWidth: 3,
    borderColor: '$greyInk',
  },
  boxChecked: { borderColor: '$blue', backgroundColor: '$blue' },
  description: { marginTop: 3 },
});
