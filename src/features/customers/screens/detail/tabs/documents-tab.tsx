/*
 * Offers the papers of a customer: the account statement, and the printing of documents for each
 * repair. The statement depends on permissions, while the list of repairs is drawn without that
 * check. Both sections pass the provider container to the function that opens the dialog or
 * prints, because those run from a press and not during rendering.
 */
import { mdiFileDocumentOutline, mdiPrinter } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { statementTexts } from '#documents/customers/customer-statement.ts';
import { caseDeviceLine, caseDisplayReference, customerCasesProvider } from '#features/cases/data/index.ts';
import { printCase } from '#features/printing/index.ts';
import type { CustomerProfile } from '../../../data/customer-profile.ts';
import { showStatement } from '../../statement/statement-dialog.tsx';
import { explained, print } from '../../statement/texts.ts';
import * as texts from '../texts.ts';

/** The customer's statement, and the papers of their repairs. */
export function DocumentsTab({ customer }: { customer: CustomerProfile }) {
  const permissions = useWatch(currentPermissionsProvider);
  // Both permissions are required, the same pair that the `statement` action of the page header
  // needs.
  const maySeeBooks = permissions.has('customers.view') && permissions.has('payments.view');
  return (
    <Stack>
      {maySeeBooks && <StatementSection customer={customer} />}
      <RepairDocuments customerId={customer.id} />
    </Stack>
  );
}

function StatementSection({ customer }: { customer: CustomerProfile }) {
  const t = useText();
  const container = useContainer();
  return (
    <Section
      title={t(statementTexts.title)}
      action={{
        label: t(print),
        icon: mdiFileDocumentOutline,
        intent: 'print',
        // Opens the same dialog as the header action, with the profile already on the page.
        onPress: () => showStatement(container, customer),
        testId: 'customer-documents-statement-open',
      }}
      testId="customer-documents-statement"
    >
      <Note size="m">{t(explained)}</Note>
    </Section>
  );
}

/**
 * Draws one printable row for each repair that is not a sample. RepairsTab watches the same
 * provider without this filter, so a sample is listed there but not here.
 */
function RepairDocuments({ customerId }: { customerId: string }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  // Nothing is printed for a sample.
  const repairs = useWatch(customerCasesProvider(customerId)).data?.filter(({ demo }) => !demo);
  // Before data arrives `repairs` is undefined, so the empty text is not shown and only the title
  // and hint appear. Once loaded, a customer who has nothing but samples filters down to a length
  // of 0 and gets the empty text. Optional chaining on both uses keeps these two cases apart.
  return (
    <Section
      title={t(texts.repairDocuments)}
      empty={repairs?.length === 0 && t(texts.noDocuments)}
      testId="customer-documents-repairs"
    >
      <Note size="m">{t(texts.repairDocumentsHint)}</Note>
      {repairs?.map((repair) => (
        <SectionRow
          key={repair.id}
          start={<Icon path={mdiPrinter} />}
          label={isolate(caseDisplayReference(repair))}
          detail={joinFacts([format.date(repair.receivedAt), caseDeviceLine(repair)])}
          onPress={() => printCase(container, repair.id)}
          testId={`customer-documents-case-${repair.id}`}
        />
      ))}
    </Section>
  );
}
