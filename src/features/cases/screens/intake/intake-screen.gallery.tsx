/*
 * Draws the intake screen in the gallery with three prepared drafts, without a real shop behind
 * it. The overrides in shop answer what the screen reads about session, settings, lists and
 * customers, and left supplies the draft store for one sample. The screen then opens each draft
 * through its usual path, so the samples differ only in what the store loads.
 */
import { syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { nothing } from '#core/db/portion.ts';
import { text } from '#core/l10n/text.ts';
import { type Override, override } from '#core/providers/index.ts';
import { commonProblemsProvider } from '#core/shop/common-problems.ts';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { techniciansProvider } from '#core/shop/technicians.ts';
import { tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { SampleApp } from '#core/ui/gallery/sample-app.tsx';
import { Screen } from '#core/ui/gallery/screen.tsx';
import { customerDetailProvider, customerMatchesProvider } from '#features/customers/data/index.ts';
import { customerCasesProvider } from '../../data/customer/customer-cases.ts';
import { intakeDraftStoreProvider } from '../../data/intake/intake-draft.ts';
import {
  emptyDevice,
  emptyIntake,
  type IntakeDeviceDraft,
  type IntakeFormState,
} from '../../data/intake/intake-form-state.ts';
import { someCases } from '../../testing/some-cases.ts';
import { IntakeScreen } from './intake-screen.tsx';

/**
 * Wraps a value as a loaded result, the shape from which the screens take data and status.
 */
const data = <T,>(value: T) => ({ status: 'data', data: value });

/**
 * Stands in three places: as the database row, as the match of a search and as the customer's
 * details. Its id has to equal the customerId in the third sample. Months count from zero in
 * Date.UTC, so the 2 in the middle is March, in line with the reason given above it.
 */
const customer = {
  id: 'amel',
  name: 'Amel Benali',
  primaryPhone: '+213555123456',
  phones: [{ phone: '+213555123456', isPrimary: true }],
  isBlacklisted: true,
  blacklistReason: "N'a pas payé en mars",
  casesCount: 4,
  lastVisitAt: Date.UTC(2026, 2, 2),
  debtTotal: 350_000,
  creditCache: 0,
};

/**
 * The category ids have to cover those used in devices, phone and treadmill. A search with any
 * text finds the one customer but reports a count of 60, so the sample has more matches than rows;
 * an empty search finds nothing.
 */
const shop = [
  override(syncSessionProvider, () => ({ tenantId: 'shop', userId: 'nadia', branchId: undefined })),
  // Returns whether a draft was saved already, and who its customer is.
  override(appDatabaseProvider, () => ({ first: async () => ({ ...customer, saved: false }) })),
  override(tenantSettingsProvider, () => ({ 'cases.functional_checks_enabled': true })),
  override(deviceCategoriesProvider, () =>
    data([
      { id: 'phone', name: text('Téléphone', 'Phone', 'هاتف'), icon: 'phone' },
      { id: 'tablet', name: text('Tablette', 'Tablet', 'جهاز لوحي'), icon: 'tablet' },
      { id: 'laptop', name: text('Ordinateur portable', 'Laptop', 'حاسوب محمول'), icon: 'laptop' },
      { id: 'treadmill', name: text('Tapis de course', 'Treadmill', 'جهاز المشي'), icon: 'treadmill' },
    ]),
  ),
  override(commonProblemsProvider, () => data([])),
  override(techniciansProvider, () => data([{ id: 'karim', name: 'Karim Haddad' }])),
  override(customerMatchesProvider, (_ref, { search }) =>
    data(search ? { rows: [customer], count: 60 } : nothing),
  ),
  override(customerDetailProvider, () => data(customer)),
  override(customerCasesProvider, () => data(someCases(3, Date.now()))),
];

/**
 * Fills an empty form with the given fields and hands it out as the stored draft. Saving and
 * removing do nothing, so what is typed into a sample is not kept in this store.
 */
function left(draft: Partial<IntakeFormState>): Override {
  const form = { ...emptyIntake(), ...draft };
  return override(intakeDraftStoreProvider, () => ({
    load: async () => form,
    prepare() {},
    save: async () => {},
    remove: async () => {},
  }));
}

/**
 * One device with most fields filled and one with only its category, to show both extremes in the
 * same form.
 */
const devices: IntakeDeviceDraft[] = [
  {
    ...emptyDevice(),

    categoryId: 'phone',
    brand: 'Samsung',
    model: 'Galaxy A54',
    color: 'Noir',
    serial: '490154203237519',

    problemLabels: ['Écran cassé'],
    accessories: ['charger'],
    secretType: 'pattern',
    secretValue: '1-2-5',
  },
  { ...emptyDevice(), categoryId: 'treadmill' },
];

export function Intake() {
  // The constant tuples keep name and override apart as types when they are taken apart below. The
  // deposit of 2000 in the last sample is there to bring up the payment methods, which stay hidden
  // without an amount.
  const samples = [
    ['somebody new', left({})],
    ['somebody whom the shop may know', left({ phone: '0555 12' })],
    ['a customer with two devices', left({ customerId: 'amel', devices, deposit: '2000' })],
  ] as const;
  return samples.map(([name, draft]) => (
    <Sample key={name} name={name} wide>
      <Screen height={760}>
        <SampleApp overrides={[...shop, draft]}>
          <IntakeScreen />
        </SampleApp>
      </Screen>
    </Sample>
  ));
}
