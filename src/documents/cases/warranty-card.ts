/*
 * Builds the blocks of the card that a customer shows to claim a warranty. It takes the current
 * devices that have a warranty date, traces each back to the repair that earned it, and then picks
 * the visit whose reference and delivery date head the card. The order matters: the visit can only
 * be chosen once the covered work is known. Devices whose work belongs to another visit get a
 * delivery date of their own.
 */
import { dayCountShort } from '#core/l10n/counts/days.ts';
import { text } from '#core/l10n/text.ts';
import type { Day } from '#core/time/day.ts';
import {
  docApart,
  docBlocks,
  docCode,
  docDivider,
  docFigure,
  docRow,
  docSignatures,
  docText,
} from '../blocks.ts';
import type { DocBlock } from '../document.ts';
import { letterhead } from '../document-head.ts';
import { paperSizes } from '../paper-sizes.ts';
import type { DocumentPage } from '../print-document.ts';
import { conditionsBlocks, footerBlocks } from '../shared-blocks.ts';
import * as texts from '../texts.ts';
import {
  type CaseDocumentsData,
  currentDevices,
  type DocumentedCycle,
  type DocumentedDevice,
  workOn,
} from './case-documents-data.ts';
import { currentCycleOf, referenceIn } from './cycles.ts';

const title = text('BON DE GARANTIE', 'WARRANTY CARD', 'شهادة ضمان');
const repairDone = text('Intervention', 'Repair done', 'الإصلاح المنجز');
const checkOnline = text(
  'Scannez pour vérifier la garantie et suivre la réparation',
  'Scan to check the warranty and follow the repair',
  'امسح الرمز للتحقق من الضمان وتتبّع الإصلاح',
);
const stamp = text('Cachet', 'Stamp', 'الختم');
const standardConditions = text(
  "La garantie couvre la réparation effectuée et les pièces remplacées pendant la durée indiquée. Elle exclut : casse, chocs, oxydation / dommages liquides, problèmes logiciels, intervention par un tiers. Présentez ce bon et l'appareil à l'atelier.",
  'The warranty covers the repair done and the parts replaced for the period shown. It excludes breakage, impacts, oxidation / liquid damage, software problems and work by a third party. Bring this card and the device to the shop.',
  'يشمل الضمان الإصلاح المنجز والقطع المستبدلة طوال المدة المذكورة. يستثنى: الكسر، الصدمات، الأكسدة أو الأضرار الناتجة عن السوائل، مشاكل البرمجيات، تدخّل طرف آخر. قدّم هذه الشهادة والجهاز إلى الورشة.',
);

/** The warranty on each device, and until when it lasts. */
export function warrantyCard(data: CaseDocumentsData, page: DocumentPage): DocBlock[] {
  const { t, settings } = page;
  // Narrow paper and A6 get a QR code of 20 instead of 24.
  const isSmall = paperSizes[settings.size].width < 80 || settings.size === 'a6';
  // A device without a warranty date is dropped. The date is kept from the current device, while
  // its label, work and cycle come from the repair found by `coveredWork`.
  const covered = currentDevices(data).flatMap((device) =>
    device.warrantyUntil ? [{ device: coveredWork(device, data), until: device.warrantyUntil }] : [],
  );
  // If the last visit has repaired nothing, the card is for the work of an earlier one, as it was delivered then.
  const cycle =
    data.cycles.findLast(({ number }) => covered.some(({ device }) => device.cycle === number)) ??
    currentCycleOf(data);
  // Belongs to the chosen visit, which is not always the current one, and is used for both the
  // heading and the code.
  const reference = referenceIn(cycle, data);
  // If one device was repaired in cycle 2 and another is still covered from cycle 1, the head
  // shows the delivery of cycle 2 and the second device adds the one of cycle 1. Devices are
  // numbered only if there are several.
  return docBlocks(
    letterhead(page, data.shop, title),
    docDivider({ light: false }),
    docFigure(t.join(texts.repair), reference, { style: 'bold' }),
    docRow(t.join(texts.customer), data.customerName),
    deliveredRow(cycle, page),
    docDivider(),
    docApart(
      covered.map(({ device, until }) => [
        ...deviceBlocks(device, until, covered.length > 1, page),
        ...(device.cycle === cycle.number
          ? []
          : deliveredRow(data.cycles.find(({ number }) => number === device.cycle)!, page)),
      ]),
    ),
    docDivider(),
    conditionsBlocks(settings.conditionsText, t, standardConditions),
    docCode(reference, { qrData: data.trackingLink, qrSize: isSmall ? 20 : 24, barcodeHeight: 9 }),
    data.trackingLink && docText(t.join(checkOnline), { style: 'small', align: 'center' }),
    docSignatures([t.join(stamp)]),
    footerBlocks(settings.footerText),
  );
}

/**
 * Gives no block while the visit is open, as there is no delivery to date yet.
 */
function deliveredRow({ closedAt }: Pick<DocumentedCycle, 'closedAt'>, { t }: DocumentPage): DocBlock[] {
  return docBlocks(closedAt !== null && docFigure(t.join(texts.deliveredOn), t.dateTime(closedAt)));
}

/**
 * The repair that the current warranty is for. It can be from an earlier visit, if that warranty lasts longer than the
 * one of a later repair.
 */
function coveredWork(device: DocumentedDevice, data: Pick<CaseDocumentsData, 'devices'>): DocumentedDevice {
  // A device that was not reopened has null here, which matches no id and ends the search.
  const former = data.devices.find(({ id }) => id === device.reopenedFromItemId);
  // An equal date means that the later visit only carried the warranty over. If visits 1, 2 and 3
  // all end on 2026-06-01, the search goes back to visit 1. If visit 2 had another date, it would
  // stop at visit 3 without looking at visit 1.
  return former && former.warrantyUntil === device.warrantyUntil ? coveredWork(former, data) : device;
}

function deviceBlocks(
  device: DocumentedDevice,
  until: Day,
  isOneOfSeveral: boolean,
  { t }: DocumentPage,
): DocBlock[] {
  const { itemIndex, label, serialImei, warrantyDays } = device;
  const work = workOn(device);
  const warranty = t.join(texts.warrantyUntil);
  // Without a number of days the list is empty and `days` undefined, so the label below goes
  // without brackets.
  const [days] = warrantyDays === null ? [] : t.lines(dayCountShort, { count: warrantyDays });
  // The spaces inside the brackets become non-breaking, so that a number is not parted from its
  // unit at the end of a line.
  return docBlocks(
    docText(isOneOfSeveral ? `${itemIndex}. ${label}` : label, { style: 'bold' }),
    serialImei && docFigure('IMEI / SN', serialImei),
    work && docRow(t.join(repairDone), work),
    docFigure(days ? `${warranty} (${days.replaceAll(' ', '\u00a0')})` : warranty, t.day(until), {
      style: 'bold',
    }),
  );
}
