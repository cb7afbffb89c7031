import { isGivenUp } from '#core/codes/cases.ts';
import { billOf } from '#core/money/visit-bill.ts';
import { DAY } from '#core/time/durations.ts';
import { docBlocks, docDivider, docFigure, docSignatures } from '../blocks.ts';
import type { DocBlock } from '../document.ts';
import { letterhead } from '../document-head.ts';
import type { DocumentPage } from '../print-document.ts';
import { conditionsBlocks, footerBlocks } from '../shared-blocks.ts';
import * as texts from '../texts.ts';
import { sumByRate, type Totals, totalsBlocks } from '../totals.ts';
import {
  type CaseDocumentsData,
  currentDevices,
  type DocumentedCycle,
  workOn,
} from './case-documents-data.ts';
import { caseRows, customerRows, referenceTitleBlock } from './case-rows.ts';
import { currentCycleOf, referenceIn } from './cycles.ts';
import { type PricedLine, priceDetails, pricedLineBlocks } from './priced-lines.ts';

/** How long the prices are valid. */
const VALIDITY = 7 * DAY;

/** `ATL-000123-R1-v2`: each new offer gets its own number. */
export function quoteNumber(data: CaseDocumentsData): string {
  return `${referenceIn(currentCycleOf(data), data)}-v${data.quoteVersion}`;
}

/** The prices of the repairs, for the customer to sign. */
export function quote(data: CaseDocumentsData, page: DocumentPage): DocBlock[] {
  const { t, settings } = page;
  const lines = quotedLines(data, page);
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
    totalsBlocks(page, quoteTotals(data, lines)),
    docDivider(),
    conditionsBlocks(settings.conditionsText, t, texts.quoteConditions),
    docSignatures([t.join(texts.quoteApproval), t.join(texts.shopStamp)]),
    footerBlocks(settings.footerText),
  );
}

interface QuotedLine extends PricedLine {
  readonly taxRateBp: number;
}

/** A device that will not be repaired is there if its diagnosis costs something. */
function quotedLines(data: CaseDocumentsData, page: DocumentPage): readonly QuotedLine[] {
  return currentDevices(data).flatMap((device): QuotedLine[] => {
    const { itemIndex, label, serialImei: serial, taxRateBp, billableAmount: fee, offer } = device;
    const line = { itemIndex, label, serial, taxRateBp, details: [] };
    if (isGivenUp(device.decision)) {
      return fee > 0 ? [{ ...line, amount: fee, description: page.t.join(texts.diagnosisFee) }] : [];
    }
    const details = offer ? priceDetails(device, offer, page) : [];
    return offer ? [{ ...line, amount: offer.amount, description: workOn(device), details }] : [];
  });
}

/** Worked out as the bill will be, with the fees and the discount that stand already: the customer signs what they will pay. */
function quoteTotals(data: CaseDocumentsData, lines: readonly QuotedLine[]): Totals {
  const { terms } = currentCycleOf(data);
  const { total, rounding, taxes, fees, discount } = billOf(lines, data.besidesOffer, terms);
  const byRate = lines.map(({ taxRateBp }, index) => ({ rateBp: taxRateBp, amount: taxes[index]! }));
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

/** What a visit was to cost by the offers that stood at a moment. Undefined if a device had no price yet. */
export function offeredTotal(
  { devices, currentCycle, besidesOffer }: CaseDocumentsData,
  { number, terms, besides }: DocumentedCycle,
  at: number,
): number | undefined {
  const own = devices.filter(({ cycle }) => cycle === number);
  const lines = own.flatMap(({ decision, decisionAt, billableAmount, taxRateBp, offers }) => {
    const wasGivenUp = isGivenUp(decision) && (decisionAt ?? 0) <= at;
    const amount = wasGivenUp ? billableAmount : offers.find((offer) => offer.at <= at)?.amount;
    return amount === undefined ? [] : [{ amount, taxRateBp }];
  });
  if (lines.length === 0 || lines.length < own.length) return undefined;
  return billOf(lines, number === currentCycle ? besidesOffer : besides, terms).total;
}
