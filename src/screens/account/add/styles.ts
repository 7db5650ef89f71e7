import { AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  page: {
    alignSelf: 'stretch',
    alignItems: 'stretch',
    justifyContent: 'flex-end',
    gap: 10,
    padding: AppSizes.paddingSml,
    paddingBottom: AppSizes.padding,
  },
  waiting: { flex: 1, justifyContent: 'center' },
  description: { marginBottom: 'auto', marginTop: 'auto', textAlign: 'center' },
  or: { paddingVertical: 5, textAlign: 'center', color: '$textSecondary' },
});
