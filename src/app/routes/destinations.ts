import {
  mdiAccountCog,
  mdiAccountCogOutline,
  mdiAccountMultiple,
  mdiAccountMultipleOutline,
  mdiCashMultiple,
  mdiCashRegister,
  mdiCellphone,
  mdiChartBar,
  mdiCog,
  mdiCogOutline,
  mdiHistory,
  mdiInvoiceText,
  mdiInvoiceTextOutline,
  mdiPackageVariant,
  mdiPackageVariantClosed,
  mdiQrcodeScan,
  mdiViewDashboard,
  mdiViewDashboardOutline,
  mdiWrench,
  mdiWrenchOutline,
} from '@mdi/js';
import { mayAny, type Permission } from '#core/auth/permissions.ts';
import { scan } from '#core/l10n/messages.ts';
import { type Text, text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import type { Setting, TenantSettings } from '#core/shop/tenant-settings.ts';
import type { TourStep } from '#core/ui/tour-target.ts';
import { quotesEnabledSetting } from '#features/quotes/data/quote-settings.ts';
import { salesEnabledSetting } from '#features/sales/data/sales-settings.ts';
import { usedDevicesEnabledSetting } from '#features/used-devices/data/enabled-setting.ts';

export type DestinationKey =
  | 'dashboard'
  | 'cases'
  | 'scan'
  | 'history'
  | 'quotes'
  | 'customers'
  | 'parts'
  | 'sales'
  | 'used_devices'
  | 'payments'
  | 'reports'
  | 'users'
  | 'settings';

/** An entry of the app's navigation. */
export interface Destination {
  readonly key: DestinationKey;
  readonly path: string;
  readonly label: Text;
  /** Used instead of `label` where there is enough space. */
  readonly longLabel?: Text;
  /** Used instead of `label` in a phone's bottom bar. */
  readonly shortLabel?: Text;
  readonly icon: string;
  /** The icon while this destination is open. */
  readonly selectedIcon?: string;
  /** One of these is enough. An empty list means that everybody may open it. */
  readonly permissions: readonly Permission[];
  /** Shown in a separate group below the others. */
  readonly admin?: true;
  readonly inSideNav?: false;
  /** On a phone, all others are in the "More" sheet. */
  readonly inBottomBar?: true;
  /** Covers the shell when it is open, and has no page stack. */
  readonly fullScreen?: true;
  /** The shop's setting that shows or hides this destination. */
  readonly gate?: Setting<boolean>;
  /** The step of the guided tour that points at it. */
  readonly tourStep?: TourStep;
}

export const destinations: readonly Destination[] = [
  {
    key: 'dashboard',
    path: '/',
    label: text('Tableau de bord', 'Dashboard', 'لوحة التحكم'),
    shortLabel: text('Accueil', 'Home', 'الرئيسية'),
    icon: mdiViewDashboardOutline,
    selectedIcon: mdiViewDashboard,
    permissions: [],
    inBottomBar: true,
  },
  {
    key: 'cases',
    path: '/cases',
    label: words.repairs,
    longLabel: text('Réparations actives', 'Active repairs', 'الإصلاحات الجارية'),
    icon: mdiWrenchOutline,
    selectedIcon: mdiWrench,
    permissions: ['cases.view_all', 'cases.view_assigned'],
    inBottomBar: true,
    tourStep: 'cases',
  },
  {
    key: 'scan',
    path: '/scan',
    label: scan,
    icon: mdiQrcodeScan,
    permissions: [],
    inSideNav: false,
    inBottomBar: true,
    tourStep: 'scan',
  },
  {
    key: 'history',
    path: '/history',
    label: text('Historique', 'History', 'السجل'),
    icon: mdiHistory,
    permissions: ['cases.view_all', 'cases.view_assigned'],
  },
  {
    key: 'quotes',
    path: '/quotes',
    label: text('Devis', 'Quotes', 'عروض الأسعار'),
    icon: mdiInvoiceTextOutline,
    selectedIcon: mdiInvoiceText,
    permissions: ['quotes.view'],
    fullScreen: true,
    gate: quotesEnabledSetting,
  },
  {
    key: 'customers',
    path: '/customers',
    label: words.customers,
    icon: mdiAccountMultipleOutline,
    selectedIcon: mdiAccountMultiple,
    permissions: ['customers.view'],
    inBottomBar: true,
  },
  {
    key: 'parts',
    path: '/parts',
    label: text('Pièces & stock', 'Parts & stock', 'القطع والمخزون'),
    icon: mdiPackageVariantClosed,
    selectedIcon: mdiPackageVariant,
    permissions: ['parts.view'],
  },
  {
    key: 'sales',
    path: '/sales',
    label: text('Ventes', 'Sales', 'المبيعات'),
    icon: mdiCashRegister,
    permissions: ['sales.create'],
    fullScreen: true,
    gate: salesEnabledSetting,
  },
  {
    key: 'used_devices',
    path: '/used-devices',
    label: text('Occasions', 'Used devices', 'المستعمل'),
    icon: mdiCellphone,
    permissions: ['used_devices.manage', 'sales.create'],
    gate: usedDevicesEnabledSetting,
  },
  {
    key: 'payments',
    path: '/payments',
    label: words.payments,
    icon: mdiCashMultiple,
    // Whoever sees no payments gets to the cash drawer or the expenses: see `redirects.ts`.
    permissions: ['payments.view', 'cash.manage', 'expenses.manage'],
  },
  {
    key: 'reports',
    path: '/reports',
    label: text('Rapports', 'Reports', 'التقارير'),
    icon: mdiChartBar,
    permissions: ['reports.view'],
  },
  {
    key: 'users',
    path: '/users',
    label: text('Utilisateurs', 'Users', 'المستخدمون'),
    icon: mdiAccountCogOutline,
    selectedIcon: mdiAccountCog,
    permissions: ['users.manage'],
    admin: true,
  },
  {
    key: 'settings',
    path: '/settings',
    label: text('Paramètres', 'Settings', 'الإعدادات'),
    icon: mdiCogOutline,
    selectedIcon: mdiCog,
    permissions: ['settings.manage'],
    admin: true,
    tourStep: 'settings',
  },
];

/** Destinations with their own page stack. A view names its branch by the index in this list. */
export const branchDestinations = destinations.filter(({ fullScreen }) => !fullScreen);

/**
 * Whether the navigation shows a destination. If only the shop's setting hides it, links and notifications can still
 * open it.
 */
export function isDestinationVisible(
  { permissions, gate }: Destination,
  held: ReadonlySet<Permission>,
  settings: TenantSettings,
): boolean {
  return mayAny(held, permissions) && (!gate || gate.of(settings));
}
