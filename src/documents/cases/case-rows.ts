/*
 * Builds the rows that name the customer and the repair, as blocks for larger documents. The
 * customer rows read only a name and a phone number, so a caller can pass the whole repair or just
 * those two fields.
 */
import { text } from '#core/l10n/text.ts';
import { docBlocks, docFigure, docRow, docText } from '../blocks.ts';
import { wholePhone } from '../customer-phone.ts';
import type { DocBlock } from '../document.ts';
import type { DocumentPage } from '../print-document.ts';
import * as texts from '../texts.ts';
import type { CaseDocumentsData, DocumentedCycle } from './case-documents-data.ts';
import { referenceIn } from './cycles.ts';

const droppedOffOn = text('Déposé le', 'Dropped off on', 'أُودع في');

/** The repair's reference, in large below the title. */
export function referenceTitleBlock(reference: string): DocBlock {
  return docText(reference, { style: 'title', align: 'center', ltr: true });
}

export function customerRows(
  data: Pick<CaseDocumentsData, 'customerName' | 'customerPhone'>,
  { t }: DocumentPage,
): DocBlock[] {
  // With an empty phone number, the `&&` stops early and no phone row is built.
  return docBlocks(
    docRow(t.join(texts.customer), data.customerName, { style: 'bold' }),
    data.customerPhone && docFigure(t.join(texts.phone), wholePhone(data.customerPhone)),
  );
}

/** The repair's reference, and when this cycle began. */
export function caseRows(
  data: CaseDocumentsData,
  cycle: DocumentedCycle,
  { t, isSheet }: DocumentPage,
): DocBlock[] {
  // The reference carries the number of the given cycle. The drop-off date is for sheets only.
  return docBlocks(
    docFigure(t.join(texts.repair), referenceIn(cycle, data)),
    isSheet && docFigure(t.join(droppedOffOn), t.date(cycle.openedAt)),
  );
}
