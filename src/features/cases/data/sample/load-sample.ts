/*
 * Writes a demonstration repair inside the caller's sync transaction. Each create returns an id
 * that later rows need, which fixes the order: customer, phone number, case, cycle, devices. The
 * case is refused if the shop already has one, before anything is written. At the end the ids of
 * the customer and of both parts are kept in the sync state; the other rows carry `customerId` or
 * `caseId`, columns that `removeSample` follows.
 */
import { normaliseSearchName } from '#core/data/search-name.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { parts } from '#core/db/tables/parts.ts';
import type { Translate } from '#core/l10n/text.ts';
import { writeState } from '#core/sync/sync-state.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { HOUR } from '#core/time/durations.ts';
import { newTrackingToken } from '../intake/tracking-token.ts';
import * as words from './sample-words.ts';

const sampleReference = 'MNT-DEMO-1';

/** The shop has repairs of its own already, so the sample was not loaded. */
export class SampleNotAllowed extends Error {
  override name = 'SampleNotAllowed';
}

/**
 * Fills a shop without any repair with a sample to try the app: a customer, a repair of two devices, and parts for
 * them.
 */
export async function loadSample(tx: SyncTransaction, t: Translate): Promise<void> {
  // The condition names the tenant alone, so a deleted repair counts too, and the sample's own
  // case blocks a second load.
  if ((await countRows(tx, sql`${cases} WHERE tenant_id = ${tx.actor.tenantId}`)) > 0)
    throw new SampleNotAllowed();
  const sample = tx.asServerData();
  const name = t(words.customerName);
  const phone = '+213555000000';
  const customerId = await sample.create(customers, {
    name,
    searchName: normaliseSearchName(name),
    primaryPhone: phone,
  });
  // The same number as `phone` without the plus sign, and with 0 in place of 213. All three must
  // change together.
  const digits = { phoneDigits: '213555000000', nationalDigits: '0555000000' };
  await sample.create(customerPhones, { customerId, phone, ...digits, isPrimary: true });
  const caseId = await sample.create(cases, {
    reference: sampleReference,
    customerId,
    status: 'pending',
    statusChangedAt: tx.now,
    receivedAt: tx.now,
    promisedAt: tx.now + 48 * HOUR,
    currency: 'DZD',
    trackingToken: newTrackingToken(),
    trackingEnabled: false,
    isDemo: true,
  });
  // Case and cycle point at each other: the cycle needs the case's id first, so the case gets
  // `currentCycleId` by an update afterwards.
  const caseCycleId = await sample.create(caseCycles, { caseId, number: 1, openedAt: tx.now });
  await sample.update(cases, caseId, { currentCycleId: caseCycleId });
  const devices = [
    { brand: 'Samsung', model: 'Galaxy A52', reportedProblem: t(words.problems.phone) },
    { brand: 'HP', model: 'ProBook 450', reportedProblem: t(words.problems.laptop) },
  ];
  for (const [index, device] of devices.entries()) {
    // `entries()` counts from 0 and items from 1, which gives the labels MNT-DEMO-1-1 and
    // MNT-DEMO-1-2.
    const itemIndex = index + 1;
    const labelCode = `${sampleReference}-${itemIndex}`;
    await sample.create(caseItems, { caseId, caseCycleId, itemIndex, labelCode, ...device });
  }
  const screen = await sample.create(parts, { name: t(words.partNames.screen), sellPrice: 1_200_000 });
  const battery = await sample.create(parts, { name: t(words.partNames.battery), sellPrice: 650_000 });
  const ids = { customers: [customerId], parts: [screen, battery] };
  await writeState(tx, 'onboarding.sample_ids', JSON.stringify(ids));
}
