import { StyleService } from '#/app/theme';

export const styles = StyleService.create({
  container: { flex: 1, backgroundColor: '$background' },
});
