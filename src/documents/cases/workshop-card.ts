/*
 * Builds the blocks of the internal card: the visit, the customer, then each current device with
 * its findings and, if given, its unlock code. Secrets are not part of the repair's data. They
 * arrive in a separate map and are looked up by device id, so a device without an entry prints no
 * code. The print settings decide on some of the rows, and a full sheet gets room for handwriting
 * at the end.
 */
import { isGivenUp } from '#core/codes/cases.ts';
import type { SecretType } from '#core/codes/devices.ts';
import type { LockSecretValue } from '#core/data/lock-secret-value.ts';
import { type Text, text } from '#core/l10n/text.ts';
import {
  docApart,
  docBlocks,
  docCode,
  docDivider,
  docFigure,
  docPatternGrid,
  docRow,
  docSignatures,
  docSpacer,
  docText,
} from '../blocks.ts';
import { customerPhone } from '../customer-phone.ts';
import { accessoryWords, checkWords, conditionWords, labelled } from '../device-words.ts';
import type { DocBlock } from '../document.ts';
import { documentHead } from '../document-head.ts';
import type { DocumentPage } from '../print-document.ts';
import { footerBlocks } from '../shared-blocks.ts';
import * as texts from '../texts.ts';
import { type CaseDocumentsData, currentDevices, type DocumentedDevice } from './case-documents-data.ts';
import { currentCycleOf, referenceIn } from './cycles.ts';

const title = text('FICHE ATELIER', 'WORKSHOP CARD', 'بطاقة الورشة');
const urgent = text('URGENT', 'URGENT', 'مستعجل');
const receivedOn = text('Reçu le', 'Received on', 'تاريخ الاستلام');
const technician = text('Technicien', 'Technician', 'التقني');
const diagnosis = text('Diagnostic', 'Diagnosis', 'التشخيص');
const plannedRepair = text('Réparation prévue', 'Planned repair', 'الإصلاح المقترح');
const remarks = text('Remarques', 'Remarks', 'ملاحظات');
const workshopNotes = text("Notes de l'atelier", 'Workshop notes', 'ملاحظات الورشة');
const qualityCheck = text('Contrôle qualité', 'Quality check', 'مراقبة الجودة');

/**
 * The record covers every `SecretType`, so a new type does not compile until it has a label.
 */
const secretLabels: Readonly<Record<SecretType, Text>> = {
  pin: text('Code PIN', 'PIN code', 'رمز PIN'),
  password: text('Mot de passe', 'Password', 'كلمة المرور'),
  pattern: text('Schéma de déverrouillage', 'Unlock pattern', 'نمط الفتح'),
};

/** The code or pattern that unlocks a device. */
interface DeviceSecret {
  /**
   * Chooses the label, and whether a grid of dots is tried at all.
   */
  readonly type: SecretType;
  /**
   * Stays wrapped on its way here and is only opened in `secretBlocks`, right before it is
   * printed.
   */
  readonly value: LockSecretValue;
}

/** By the device's id. */
export type DeviceSecrets = ReadonlyMap<string, DeviceSecret>;

/** The card that stays with the devices in the workshop. Unlock codes are only printed if they are passed in. */
export function workshopCard(
  data: CaseDocumentsData,
  page: DocumentPage,
  secrets: DeviceSecrets,
): DocBlock[] {
  const { t, settings, shows, isSheet } = page;
  // Date, receiver and reference come from the current visit, so a reopened repair shows when it
  // came in this time.
  const cycle = currentCycleOf(data);
  const reference = referenceIn(cycle, data);
  // Rows whose condition fails yield false, null or an empty text instead of a block. That is why
  // `promisedAt` is compared with null, while names and notes are only tested for content. On a
  // sheet, three pairs of a space and a line leave room to write, followed by the two signatures.
  return docBlocks(
    documentHead(page, data.shop, title, reference),
    data.priority === 'urgent' && docText(t.join(urgent), { style: 'bold', align: 'center', boxed: true }),
    docFigure(t.join(receivedOn), t.dateTime(cycle.openedAt)),
    shows('received_by') && cycle.openedByName && docRow(t.join(texts.receivedBy), cycle.openedByName),
    data.technicianName && docRow(t.join(technician), data.technicianName, { style: 'bold' }),
    shows('promised_date') &&
      data.promisedAt !== null &&
      docFigure(t.join(texts.promisedDate), t.date(data.promisedAt), { style: 'bold' }),
    docRow(t.join(texts.customer), data.customerName, { style: 'bold' }),
    shows('customer_phone') &&
      data.customerPhone &&
      docFigure(t.join(texts.phone), customerPhone(data.customerPhone, settings)),
    docDivider(),
    docApart(
      currentDevices(data).map((device) => [
        ...deviceLines(device, page),
        ...secretBlocks(secrets.get(device.id), page),
      ]),
    ),
    data.intakeNotes && [docDivider(), docText(labelled(t, remarks, data.intakeNotes), { style: 'small' })],
    docCode(reference),
    isSheet && [
      docText(t.join(workshopNotes), { style: 'small' }),
      ...[1, 2, 3].flatMap(() => [docSpacer(6), docDivider({ light: false })]),
      docSignatures([t.join(technician), t.join(qualityCheck)]),
    ],
    footerBlocks(settings.footerText),
  );
}

function deviceLines(device: DocumentedDevice, { t }: DocumentPage): DocBlock[] {
  // The reported problem is printed for every device, the other details only if there are words
  // for them. A device that was given up shows no planned repair, so that nobody in the workshop
  // starts on it.
  const details = [
    labelled(t, texts.serial, device.serialImei),
    `${t.join(texts.reportedProblem)}\u00a0: ${device.reportedProblem}`,
    labelled(t, diagnosis, device.diagnosis),
    !isGivenUp(device.decision) && labelled(t, plannedRepair, device.proposedRepair),
    labelled(t, texts.accessories, accessoryWords(t, device.accessories)),
    labelled(t, texts.condition, conditionWords(t, device.condition, device.conditionNote)),
    labelled(t, texts.checksAtIntake, checkWords(t, device.checksIntake)),
    labelled(t, texts.checksAtHandover, checkWords(t, device.checksHandover)),
  ];
  // The number is the device's stored `itemIndex`, not its place in this list, so it stays the
  // same if other devices are absent.
  return docBlocks(
    docText(`${device.itemIndex}. ${device.label}`, { style: 'bold' }),
    ...details.map((words) => words && docText(words, { style: 'small' })),
  );
}

function secretBlocks(secret: DeviceSecret | undefined, { t }: DocumentPage): DocBlock[] {
  if (!secret) return [];
  const code = secret.value.reveal();
  // Only a secret of the type `pattern` can become a grid. A PIN is left as text, whatever it
  // looks like.
  const dots = secret.type === 'pattern' ? patternDots(code) : undefined;
  // The code is printed as text in any case, so a pattern that cannot be drawn is still readable
  // on the card.
  return docBlocks(
    dots && docPatternGrid(dots),
    docFigure(t.join(secretLabels[secret.type]), code, { style: 'title' }),
  );
}

/** The digits of a pattern such as `1-2-5-8`. Undefined for any other code. */
function patternDots(code: string): number[] | undefined {
  // Takes at least two digits from 1 to 9 with a hyphen between them. `5`, `1258` and `0-1` are
  // all refused.
  if (!/^[1-9](-[1-9])+$/.test(code)) return undefined;
  const dots = code.split('-').map(Number);
  // A dot can be used only once: `1-2-5-8` gives four different dots and is drawn, while `1-2-1`
  // gives three dots but only two different ones, and is not.
  return new Set(dots).size === dots.length ? dots : undefined;
}
