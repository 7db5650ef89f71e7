/**
 * A transaction of a type that the app doesn't know: all of it, as it will be signed.
 */
import { Localize } from '#/base/localize';
import { Card, FormField, JsonTree } from '#/ui/kit';
import { CopyButton } from './copy-button';
import { FeeChoice, HighFee, isFeeOpen } from './fee';
import type { TemplateProps } from './template-props';

export function FallbackTemplate(props: TemplateProps) {
  const json = props.transaction.JsonForSigning;
  // The account picker shows it already.
  const { Account: _, ...shown } = json;
  const copy = (
    <CopyButton copied={Localize.t('payload.transactionJsonCopiedToClipboard')} text={JSON.stringify(json, null, 2)} />
  );
  return (
    <>
      <FormField action={copy} caption={Localize.t('global.jsonView')}>
        <Card>
          <JsonTree data={shown} />
        </Card>
      </FormField>
      {isFeeOpen(props) ? <FeeChoice {...props} caption="global.fee" hasServiceFee={false} /> : <HighFee {...props} />}
    </>
  );
}
