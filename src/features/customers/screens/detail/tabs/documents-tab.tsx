import { mdiFileDocumentOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import type { CustomerProfile } from '../../../data/customer-profile.ts';
import { showStatement } from '../../statement/statement-dialog.tsx';
import { previewAndPrint, statement, statementHint } from '../texts.ts';

/** The papers of a customer. */
export function DocumentsTab({ customer }: { customer: CustomerProfile }) {
  const t = useText();
  const container = useContainer();
  const permissions = useWatch(currentPermissionsProvider);
  const maySeeBooks = permissions.has('customers.view') && permissions.has('payments.view');
  if (!maySeeBooks) return null;
  return (
    <Section
      title={t(statement)}
      action={{
        label: t(previewAndPrint),
        icon: mdiFileDocumentOutline,
        intent: 'print',
        onPress: () => showStatement(container, customer),
        testId: 'customer-documents-statement-open',
      }}
      testId="customer-documents-statement"
    >
      <Note size="m">{t(statementHint)}</Note>
    </Section>
  );
}
