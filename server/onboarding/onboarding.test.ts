/*
 * Runs the set-up from the owner's device through the server and checks what arrives on the
 * devices of the shop. Each test makes its own shop with `testShop`, signs devices in, saves steps
 * through the onboarding repository and then reads the providers that screens and papers depend
 * on. `requestSync` brings changes to a device; where an effect may come later than the sync, the
 * test polls for it. Devices are disposed at the end of each test.
 */
import { expect, it } from 'vitest';
import { deviceUserListProvider, findDeviceUser } from '#core/auth/device-users.ts';
import { signInOffline } from '#core/auth/offline-sign-in.ts';
import { currentSessionProvider } from '#core/auth/session.ts';
import { objectOf } from '#core/data/json-values.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { someRow } from '#core/db/test-database.ts';
import type { Language } from '#core/l10n/text.ts';
import { commonProblemsProvider } from '#core/shop/common-problems.ts';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { shopIdentityProvider } from '#core/shop/shop-identity.ts';
import { shopWatchProvider } from '#core/shop/shop-watch.ts';
import { tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { documentShopProvider } from '#documents/document-shop.ts';
import { resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import { documentData, typedDocuments } from '#features/setup/data/document-details.ts';
import { onboardingRepositoryProvider } from '#features/setup/data/onboarding.ts';
import { shopData, typedShop } from '#features/setup/data/shop-details.ts';
import { sampleShop } from '../sample/sample-shops.ts';
import { shopVersions } from '../store/server-tables.ts';
import { testShop } from '../testing/test-shop.ts';

/**
 * Serves both as the input of the step and as the answer expected back, so it uses the keys of the
 * settings. The empty email is null, as the server stores it.
 */
const phoneKouba = {
  'shop.name': 'Phone Kouba',
  'shop.address': '3 rue des Frères',
  'shop.city': 'Kouba',
  'shop.wilaya': '16',
  'shop.phones': ['+213555123456'],
  'shop.email': null,
};
/**
 * Registration numbers other than `shop.rc` are null on purpose, to show that they stay off the
 * papers.
 */
const documents = {
  currency: 'EUR',
  'tax.enabled': true,
  'shop.nif': null,
  'shop.nis': null,
  'shop.rc': '16/00-1',
  'shop.ai': null,
  'documents.locale': 'bilingual_fr_ar',
  'documents.receipt.conditions_text': { fr: 'Trente jours' },
};

it('makes of what the owner says the settings of all devices, once', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'owner');
  // Read for its effect, as the result is not used.
  device.read(shopWatchProvider);
  const onboarding = device.read(onboardingRepositoryProvider);
  expect(await onboarding.load()).toMatchObject({ resumeStep: 'shop', completedAt: undefined });

  async function say(): Promise<void> {
    await onboarding.saveStep('shop', phoneKouba, false);
    await onboarding.saveStep('activity', { presets: ['phone', 'console'] }, false);
    await onboarding.saveStep('currency_documents', documents, false);
    await onboarding.saveStep('printing', { receipt_size: '58mm' }, false);
  }
  // Compares the whole version row. If a repeated save wrote anything that counts as a change, the
  // row would differ.
  const version = () =>
    shop.context.database.first(
      sql`SELECT * FROM ${shopVersions} WHERE tenant_id = ${sampleShop.id}`,
      shopVersions,
    );
  await say();
  const before = await version();
  // Repeated, because the answer got lost.
  await say();
  expect(await version()).toEqual(before);
  // The four saved steps are completed, which leaves `team` as the first one without a state.
  expect(await onboarding.load()).toMatchObject({ resumeStep: 'team' });

  await device.read(syncEngineProvider).requestSync();
  const categories = await device.load(deviceCategoriesProvider);
  // Also checks the order, which is that of the presets.
  expect(categories.map(({ icon }) => icon)).toEqual(['phone', 'console']);
  const problems = await device.load(commonProblemsProvider);
  // Equal sets prove two things: each chosen category has at least one fault, and no fault on the
  // device belongs to a category that is not offered.
  expect(new Set(problems.map(({ deviceCategoryId }) => deviceCategoryId))).toEqual(
    new Set(categories.map(({ id }) => id)),
  );
  await expect
    .poll(() => device.read(currentSessionProvider)?.tenant)
    .toMatchObject({ name: 'Phone Kouba', currency: 'EUR' });
  // The address is put together on the server from street, city and the name of wilaya 16. The
  // phone pattern uses `\s`, which accepts non-breaking spaces too. Of the four registration
  // numbers, the one that was filled in remains.
  expect(await device.load(documentShopProvider)).toMatchObject({
    name: 'Phone Kouba',
    address: '3 rue des Frères, Kouba, Alger',
    phones: [expect.stringMatching(/^0555\s12\s34\s56$/)],
    legal: [{ label: 'RC', value: '16/00-1' }],
  });
  // The one answer `58mm` has become the size setting of this kind of document, and
  // `bilingual_fr_ar` makes it bilingual.
  const settings = device.read(tenantSettingsProvider);
  expect(resolveDocumentPrintSettings(settings, 'intake_receipt')).toMatchObject({
    size: '58mm',
    bilingual: true,
    conditionsText: 'Trente jours',
  });
  await device.dispose();
});

it('brings a new address to the papers of a colleague who is at work', async () => {
  const shop = await testShop();
  const [owner, colleague] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(owner, 'owner');
  await shop.signIn(colleague, 'technician');
  await colleague.read(syncEngineProvider).requestSync();
  colleague.read(shopWatchProvider);
  // Makes sure that the old address was there first. Without this, the check at the end could pass
  // although nothing had been replaced.
  expect(await colleague.load(documentShopProvider)).toMatchObject({ address: sampleShop.address });

  await owner.read(onboardingRepositoryProvider).saveStep('shop', phoneKouba, false);
  await colleague.read(syncEngineProvider).requestSync();
  // Loads the papers again on each try, until the new address is there.
  await expect
    .poll(() => colleague.load(documentShopProvider))
    .toMatchObject({ address: '3 rue des Frères, Kouba, Alger' });
  await Promise.all([owner.dispose(), colleague.dispose()]);
});

it('shows the new name to a colleague who takes over without the server', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  // The technician signs in before the owner so that the device knows both. This sign-in happens
  // before the renaming, so the new name cannot come from it.
  const { user } = await shop.signIn(device, 'technician');
  await shop.signIn(device, 'owner');
  device.read(shopWatchProvider);
  const name = () => device.read(currentSessionProvider)?.tenant.name;
  await device.read(onboardingRepositoryProvider).saveStep('shop', phoneKouba, false);
  await device.read(syncEngineProvider).requestSync();
  await expect.poll(name).toBe('Phone Kouba');

  const members = await device.read(deviceUserListProvider).load();
  // Takes over from the members stored on the device. The name expected afterwards has to come
  // from what the owner's session left there.
  await signInOffline(device, findDeviceUser(members, user.id)!);
  await expect.poll(name).toBe('Phone Kouba');
  await device.dispose();
});

it('takes nothing off papers when the set-up of the sample shop is saved as it is shown', async () => {
  const shop = await testShop();
  const [owner, colleague] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(owner, 'owner');
  // Taken before anything is saved, as the measure for the comparison at the end.
  const onPaper = await owner.load(shopIdentityProvider);
  const onboarding = owner.read(onboardingRepositoryProvider);
  const { values } = await onboarding.load();
  const stored = objectOf(values.currency_documents);
  // Sends the loaded values through the form's own conversion and back, as a user does who changes
  // nothing. A field lost on the way would be stored as empty.
  await onboarding.saveStep('shop', shopData(typedShop(objectOf(values.shop))), false);
  await onboarding.saveStep(
    'currency_documents',
    documentData(typedDocuments(stored, 'fr'), stored, 'fr'),
    false,
  );
  // The colleague signs in after the saves, so this device shows what the server holds and not
  // what the owner's device remembered.
  await shop.signIn(colleague, 'technician');
  expect(await colleague.load(shopIdentityProvider)).toEqual(onPaper);
  await Promise.all([owner.dispose(), colleague.dispose()]);
});

it('prints no usual conditions of another language once the shop has its own', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'owner');
  const onboarding = device.read(onboardingRepositoryProvider);
  // Loads again at each call, because the test compares the state before and after saving.
  const stored = async () => objectOf((await onboarding.load()).values.currency_documents);
  const printed = async (language: Language) =>
    resolveDocumentPrintSettings(await stored(), 'intake_receipt', { language }).conditionsText;
  // Nothing of its own has been typed yet, so the usual French text is printed.
  expect(await printed('fr')).toContain('Garantie 30 jours');

  // The form is opened in Arabic, and just the Arabic conditions are replaced.
  const typed = { ...typedDocuments(await stored(), 'ar'), conditions: 'ضمان 7 أيام' };
  await onboarding.saveStep('currency_documents', documentData(typed, await stored(), 'ar'), false);
  // French is undefined and does not fall back to the usual 30 days, which would contradict the 7
  // days that the shop has just promised.
  expect([await printed('ar'), await printed('fr')]).toEqual([typed.conditions, undefined]);
  // The set-up says the same, in whatever language it is opened.
  expect(typedDocuments(await stored(), 'fr').conditions).toBe('');
  await device.dispose();
});

it('is done once, skips what can wait, and keeps the currency of a shop that works', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'owner');
  const onboarding = device.read(onboardingRepositoryProvider);
  await onboarding.saveStep('shop', phoneKouba, false);
  // Skips a completed step with no data at all. It must neither lose its state nor its answers.
  await onboarding.saveStep('shop', {}, true);
  await onboarding.saveStep('activity', {}, true);
  await onboarding.complete();
  const { completedAt, values, resumeStep } = await onboarding.load();
  // `shop` stays completed and `activity` counts as skipped, so the set-up resumes at the third
  // step, even though it was completed as a whole.
  expect({ completedAt, resumeStep }).toEqual({
    completedAt: shop.context.now(),
    resumeStep: 'currency_documents',
  });
  expect(values).toMatchObject({ shop: phoneKouba });

  // A single repair is enough to lock the currency; no payment is needed.
  await shop.context.database.run(someRow(cases, { id: 'c', tenantId: sampleShop.id }));
  await expect(onboarding.saveStep('currency_documents', documents, false)).rejects.toMatchObject({
    code: 'currency_locked',
  });
  // Accepted in spite of the lock, because this is the currency that the shop already has.
  await onboarding.saveStep('currency_documents', { ...documents, currency: 'DZD' }, false);
  await device.dispose();

  const other = shop.newDevice();
  await shop.signIn(other, 'technician');
  // The technician is refused even the reading, since the rights are checked before the shop is
  // opened.
  await expect(other.read(onboardingRepositoryProvider).load()).rejects.toMatchObject({ status: 403 });
  await other.dispose();
});
