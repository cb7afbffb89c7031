import { billOf } from '#core/money/visit-bill.ts';
import { DAY } from '#core/time/durations.ts';
import { docBlocks, docDivider, docFigure, docSignatures } from '../blocks.ts';
import type { DocBlock } from '../document.ts';
import { letterhead } from '../document-head.ts';
import type { DocumentPage } from '../print-document.ts';
import { conditionsBlocks, footerBlocks } from '../shared-blocks.ts';
import * as texts from '../texts.ts';
import { sumByRate, type Totals, totalsBlocks } from '../totals.ts';
import { type CaseDocumentsData, quotedDevices, workOn } from './case-documents-data.ts';
import { caseRows, customerRows, referenceTitleBlock } from './case-rows.ts';
import { currentCycleOf, referenceIn } from './cycles.ts';
import { priceDetails, pricedLineBlocks } from './priced-lines.ts';

/** How long the prices are valid. */
const VALIDITY = 7 * DAY;

/** `ATL-000123-R1-v2`: each new offer gets its own number. */
export function quoteNumber(data: CaseDocumentsData): string {
  return `${referenceIn(currentCycleOf(data), data)}-v${data.quoteVersion}`;
}

/** The prices of the repairs, for the customer to sign. */
export function quote(data: CaseDocumentsData, page: DocumentPage): DocBlock[] {
  const { t, settings } = page;
  const lines = offersOf(data).map(({ device, offer }) => ({
    itemIndex: device.itemIndex,
    label: device.label,
    serial: device.serialImei,
    description: workOn(device),
    amount: offer.amount,
    details: priceDetails(device, offer, page),
  }));
  return docBlocks(
    letterhead(page, data.shop, texts.quote),
    referenceTitleBlock(quoteNumber(data)),
    docFigure(t.join(texts.date), t.dateTime(data.now)),
    docFigure(t.join(texts.validUntil), t.date(data.now + VALIDITY)),
    customerRows(data, page),
    caseRows(data, currentCycleOf(data), page),
    docDivider(),
    pricedLineBlocks(lines, page, { currency: data.currency, hasWarranty: false }),
    docDivider(),
    totalsBlocks(page, quoteTotals(data)),
    docDivider(),
    conditionsBlocks(settings.conditionsText, t, texts.quoteConditions),
    docSignatures([t.join(texts.quoteApproval), t.join(texts.shopStamp)]),
    footerBlocks(settings.footerText),
  );
}

function offersOf(data: CaseDocumentsData) {
  return quotedDevices(data).flatMap((device) => (device.offer ? [{ device, offer: device.offer }] : []));
}

/** Worked out as the bill will be, with the fees and the discount that stand already: the customer signs what they will pay. */
function quoteTotals(data: CaseDocumentsData): Totals {
  const { terms } = currentCycleOf(data);
  const offers = offersOf(data).map(({ device, offer }) => ({ ...offer, taxRateBp: device.taxRateBp }));
  const { total, rounding, taxes, fees, discount } = billOf(offers, data.besidesOffer, terms);
  const byRate = offers.map(({ taxRateBp }, index) => ({ rateBp: taxRateBp, amount: taxes[index]! }));
  return {
    currency: data.currency,
    pricesIncludeTax: terms.pricesIncludeTax,
    total,
    fees,
    discount,
    rounding,
    taxes: terms.taxEnabled ? sumByRate(byRate) : undefined,
  };
}
