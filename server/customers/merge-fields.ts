import { type JsonObject, readTexts } from '#core/data/json.ts';
import { objectOf } from '#core/data/json-values.ts';
import { sqlName } from '#core/db/table.ts';
import { type Customer, customerColumns, type Merged } from './customer-columns.ts';

/** Fields in which two records of the same person can differ. Of everything else, the merged record keeps both. */
export const mergeFields = Object.entries(customerColumns).flatMap(([name, { merged }]) =>
  merged === 'chosen' ? [name as MergeField] : [],
);

export type MergeField = Merged<'chosen'>;

/** The record that stays keeps its own value, unless it is empty. */
export function usualChoice(field: MergeField, target: Customer, source: Customer): 'target' | 'source' {
  return !target[field]?.trim() && source[field]?.trim() ? 'source' : 'target';
}

/** The values to take from the other record, as the request chose them: `{ company_name: 'source' }`. */
export function chosenFields(source: Customer, choices: unknown): Partial<Customer> {
  const chosen = objectOf(choices);
  const fields = mergeFields.filter((field) => chosen[sqlName(field)] === 'source');
  return {
    ...Object.fromEntries(fields.map((field) => [field, source[field]])),
    ...(fields.includes('companyName') && { type: source.companyName?.trim() ? 'business' : 'individual' }),
  };
}

/** The fields that are united whatever the request chose, such as notes. */
export function unitedFields(target: Customer, source: Customer): Pick<Customer, Merged<'united'>> {
  const marketingConsent = target.marketingConsent && source.marketingConsent;
  return {
    tags: JSON.stringify([...new Set([...readTexts(target.tags), ...readTexts(source.tags)])]),
    notes: both(target.notes, source.notes, '\n\n'),
    isVip: target.isVip || source.isVip,
    paysLate: target.paysLate || source.paysLate,
    isBlacklisted: target.isBlacklisted || source.isBlacklisted,
    blacklistReason: both(target.blacklistReason, source.blacklistReason, ' · '),
    blacklistedAt: target.blacklistedAt ?? source.blacklistedAt,
    blacklistedBy: target.blacklistedBy ?? source.blacklistedBy,
    marketingConsent,
    marketingConsentAt: marketingConsent ? target.marketingConsentAt : null,
  };
}

/** Joins two texts, unless the first already contains the second. */
export function both(first: string | null, second: string | null, between: string): string | null {
  if (!first?.trim()) return second?.trim() ? second : null;
  return second?.trim() && !first.includes(second) ? first + between + second : first;
}

export function warningsFor(target: Customer, source: Customer): JsonObject[] {
  const codes = [
    source.isBlacklisted && !target.isBlacklisted && 'source_blacklisted',
    source.isVip && !target.isVip && 'source_vip',
    source.paysLate && !target.paysLate && 'source_pays_late',
    target.marketingConsent && !source.marketingConsent && 'marketing_consent_lost',
  ];
  return codes.filter((code) => code !== false).map((code) => ({ code }));
}
