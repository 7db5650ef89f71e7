/**
 * What people read before they sign, and what they complete: first what belongs to the type of the transaction, then what
 * all of them share, with the fee.
 *
 * ```tsx
 * const props = { source, transaction, payload, setReady, setServiceFee, forceRender };
 * <TemplateFor {...props} />
 * <GlobalTemplate {...props} />
 * ```
 *
 * `transaction` is the draft: both write into it. Start readiness at `!payload.isPathFinding()`. A type that can't be
 * shown throws while it is drawn.
 */
export { GlobalTemplate } from './global-template';
export { TemplateFor } from './template-for';
export type { TemplateProps } from './template-props';
