/**
 * Shows what people read and fill in before they sign: first the members of the transaction's own type, then all other
 * members, and at the end those that all types share, with the fee.
 *
 * ```tsx
 * <ReviewTemplates {...{ source, transaction, payload, setReady, setServiceFee, preferSource, forceRender }} />
 * ```
 *
 * `transaction` is the draft, and the templates write into it. Each draft needs templates of its own, so that nothing
 * that was typed or loaded for one is used for the next. `setReady` gets `false` while a template holds back the slide.
 * If a transaction can't be shown, drawing it throws.
 */
import { GlobalTemplate } from './global-template';
import { Holds } from './holds';
import { IssuerFees } from './issuer-fees';
import { NodeBehind } from './node-behind';
import { TemplateFor } from './template-for';
import type { TemplateProps } from './template-props';
import { Tellers } from './told';
import { UntoldMembers } from './untold-members';
import { useExpiry } from './use-expiry';

export function ReviewTemplates({ setReady, ...props }: TemplateProps & { setReady: (isReady: boolean) => void }) {
  useExpiry(props);
  return (
    <Holds setReady={setReady}>
      <Tellers>
        <TemplateFor {...props} />
        <IssuerFees {...props} />
        <UntoldMembers {...props} />
        <GlobalTemplate {...props} />
        <NodeBehind {...props} />
      </Tellers>
    </Holds>
  );
}
