/*
 * Builds the drop-off receipt as a list of blocks, from the head down to the signatures and the
 * footer. The reference, the date and the receiver come from the current cycle, while the
 * customer, the estimate and the promised date come from the repair as a whole. Devices are laid
 * out as a table on sheets and as short paragraphs on other paper. The deposit is not stored as
 * such: it is worked out again from the payments, as they stood when they were received.
 */
import { text } from '#core/l10n/text.ts';
import { sumsOf } from '#core/money/booked-money.ts';
import {
  docApart,
  docBlocks,
  docCode,
  docDivider,
  docFigure,
  docRow,
  docSignatures,
  docTable,
  docText,
} from '../blocks.ts';
import { wholePhone } from '../customer-phone.ts';
import { accessoryWords, checkWords, conditionWords, labelled } from '../device-words.ts';
import type { DocBlock } from '../document.ts';
import { documentHead } from '../document-head.ts';
import { paperSizes } from '../paper-sizes.ts';
import type { DocumentPage } from '../print-document.ts';
import { conditionsBlocks, footerBlocks } from '../shared-blocks.ts';
import * as texts from '../texts.ts';
import { type CaseDocumentsData, currentDevices, type DocumentedDevice } from './case-documents-data.ts';
import { currentCycleOf, isOfCurrentCycle, referenceIn } from './cycles.ts';
import { estimateRows } from './estimate.ts';
import { asItWas } from './payment-as-it-was.ts';
import { visitsOf } from './visits.ts';

const title = text('BON DE DÉPÔT', 'DROP-OFF RECEIPT', 'وصل إيداع');
const bringThis = text(
  'Présentez ce reçu pour récupérer votre appareil',
  'Show this receipt to collect your device',
  'قدّم هذا الوصل لاسترجاع جهازك',
);
const followRepair = text(
  'Suivez votre réparation en scannant le QR',
  'Track your repair by scanning the QR code',
  'تتبّع إصلاحك بمسح رمز QR',
);
const followLater = text(
  'Suivi disponible après synchronisation',
  'Tracking available after sync',
  'التتبّع متاح بعد المزامنة',
);
const shopSignature = text('Signature atelier', 'Workshop signature', 'توقيع الورشة');
const standardConditions = text(
  "Les appareils non récupérés après 90 jours ne sont plus sous la responsabilité de l'atelier. L'atelier n'est pas responsable de la perte de données. Une garantie peut s'appliquer à la réparation selon les conditions remises à la livraison.",
  "Devices not collected within 90 days are no longer the workshop's responsibility. The workshop is not responsible for data loss. A warranty may apply to the repair under the terms given at hand-over.",
  'الأجهزة التي لا تُسترجع بعد 90 يومًا تخرج عن مسؤولية الورشة. الورشة غير مسؤولة عن فقدان البيانات. قد ينطبق ضمان على الإصلاح وفق الشروط المسلّمة عند التسليم.',
);

/** The receipt that customers get when they leave their devices at the shop. */
export function intakeReceipt(data: CaseDocumentsData, page: DocumentPage): DocBlock[] {
  const { t, settings, shows } = page;
  // One value decides three things: the QR data, the words about tracking in the notice, and the
  // line that says tracking comes later. Hiding the QR code in the settings therefore removes all
  // three.
  const trackingLink = shows('tracking_qr') ? data.trackingLink : undefined;
  // A5 is excluded by name because its width alone would pass the test. Wide receipts get a QR
  // code of 26, the others one of 22.
  const isWide = paperSizes[settings.size].width >= 80 && settings.size !== 'a5';
  const cycle = currentCycleOf(data);
  const reference = referenceIn(cycle, data);
  return docBlocks(
    documentHead(page, data.shop, title, reference),
    docFigure(t.join(texts.date), t.dateTime(cycle.openedAt)),
    shows('received_by') && cycle.openedByName && docRow(t.join(texts.receivedBy), cycle.openedByName),
    docRow(t.join(texts.customer), data.customerName, { style: 'bold' }),
    shows('customer_phone') &&
      data.customerPhone &&
      docFigure(t.join(texts.phone), wholePhone(data.customerPhone)),
    docDivider(),
    page.isSheet
      ? deviceTable(data, page)
      : docApart(currentDevices(data).map((device) => deviceLines(device, page))),
    docDivider(),
    estimateRows(data, depositOf(data), page),
    shows('promised_date') &&
      data.promisedAt !== null &&
      docFigure(t.join(texts.promisedDate), t.date(data.promisedAt), { style: 'bold' }),
    docCode(reference, { qrData: trackingLink, qrSize: isWide ? 26 : 22 }),
    noticeLines(page, trackingLink !== undefined),
    trackingLink !== undefined &&
      data.createdOffline &&
      cycle.number === 1 &&
      docText(t.join(followLater), { style: 'small', align: 'center' }),
    docDivider(),
    conditionsBlocks(settings.conditionsText, t, standardConditions),
    docSignatures([t.join(texts.customerSignature), t.join(shopSignature)]),
    footerBlocks(settings.footerText),
  );
}

function deviceTable(data: CaseDocumentsData, { t }: DocumentPage): DocBlock {
  // The headers, the weights and the cells below are matched by their position, so a new column
  // needs an entry in all three lists.
  const columns = [texts.number, texts.device, texts.reportedProblem, texts.accessories, texts.condition];
  return docTable({
    header: columns.map((column) => t.join(column)),
    weights: [1, 5, 6, 4, 4],
    endAligned: [],
    rows: currentDevices(data).flatMap((device) => {
      const checks = labelled(t, texts.checksAtIntake, checkWords(t, device.checksIntake));
      const cells = [
        String(device.itemIndex),
        device.label,
        device.reportedProblem,
        accessoryWords(t, device.accessories),
        conditionWords(t, device.condition, device.conditionNote),
      ];
      // The checks go into a second, small row below the device, with an empty first cell so that
      // they start under its label. A device without any words for its checks gives one row only,
      // which is why the rows are built with `flatMap`.
      return [{ cells }, ...(checks ? [{ cells: ['', checks], small: true }] : [])];
    }),
  });
}

function deviceLines(device: DocumentedDevice, { t }: DocumentPage): DocBlock[] {
  const condition = conditionWords(t, device.condition, device.conditionNote);
  // Details that come out empty are skipped below, so a device without accessories, for example,
  // has no line for them.
  const details = [
    device.reportedProblem,
    labelled(t, texts.accessories, accessoryWords(t, device.accessories)),
    labelled(t, texts.condition, condition),
    labelled(t, texts.checksAtIntake, checkWords(t, device.checksIntake)),
  ];
  return docBlocks(
    docText(`${device.itemIndex}. ${device.label}`, { style: 'bold' }),
    ...details.map((words) => words && docText(words, { style: 'small' })),
  );
}

/**
 * What was paid ahead for the current visit, less refunds. What a customer still owed from before is no deposit, and what the
 * repair did not need in the end was one all the same.
 */
function depositOf(data: CaseDocumentsData): number {
  // Payments of the current cycle are taken back to their state at the time of receipt, so what
  // happened to them later does not change the deposit. Payments of earlier cycles stay as they
  // are now.
  const payments = data.payments.map((payment) =>
    isOfCurrentCycle(data, payment.receivedAt) ? asItWas(payment, payment.receivedAt) : payment,
  );
  // The visits are worked out again from a copy of the data with these payments. The last visit is
  // the current one.
  const { money } = visitsOf({ ...data, payments }).at(-1)!;
  const deposits = money.filter(({ type }) => type === 'deposit');
  // The deposit can be neither more than the deposits themselves nor more than what the visit has
  // kept in all. If the deposits come to 3000 and all the money of the visit to 2000, the result
  // is 2000. If the visit's sum is negative, it is 0.
  return Math.max(0, Math.min(sumsOf(deposits).paid, sumsOf(money).paid));
}

function noticeLines({ t }: DocumentPage, canFollow: boolean): DocBlock[] {
  // The two texts are joined line by line through the same index, so both must give the same
  // number of lines. Otherwise the word "undefined" would be printed.
  const follow = t.lines(followRepair);
  return t
    .lines(bringThis)
    .map((words, line) =>
      docText(canFollow ? `${words} · ${follow[line]}` : words, { style: 'small', align: 'center' }),
    );
}
