/**
 * What people read before they sign, and what they complete: first what belongs to the type of the transaction, then
 * whatever else it carries, and what all of them share, with the fee.
 *
 * ```tsx
 * <ReviewTemplates {...{ source, transaction, payload, setReady, setServiceFee, forceRender }} />
 * ```
 *
 * `transaction` is the draft: they write into it. A type that can't be shown throws while it is drawn.
 */
import { GlobalTemplate } from './global-template';
import { Holds } from './holds';
import { keyOfDraft } from './key-of-draft';
import { NodeBehind } from './node-behind';
import { TemplateFor } from './template-for';
import type { TemplateProps } from './template-props';
import { Tellers } from './told';
import { UntoldMembers } from './untold-members';
import { useExpiry } from './use-expiry';

export function ReviewTemplates(props: TemplateProps) {
  useExpiry(props);
  return (
    <Holds key={keyOfDraft(props.transaction)} setReady={props.setReady}>
      <Tellers>
        <TemplateFor {...props} />
        <UntoldMembers {...props} />
        <GlobalTemplate {...props} />
        <NodeBehind {...props} />
      </Tellers>
    </Holds>
  );
}
