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

/** A place of the app's navigation. */
export interface Destination {
  readonly key: DestinationKey;
  readonly path: string;
  readonly label: Text;
  /** Takes the label's place where the navigation has room. */
  readonly longLabel?: Text;
  /** Takes the label's place in a phone's bottom bar. */
  readonly shortLabel?: Text;
  readonly icon: string;
  /** Shown while it is the current destination. */
  readonly selectedIcon?: string;
  /** One of them is enough; none means that everybody may go there. */
  readonly permissions: readonly Permission[];
  /** Stands apart, below the daily ones. */
  readonly admin?: true;
  readonly inSideNav?: false;
  /** On a phone the others are in the "More" sheet. */
  readonly inBottomBar?: true;
  /** Opens full screen above the shell, and so has no stack of its own. */
  readonly fullScreen?: true;
  /** The shop's setting that shows or hides it, with what holds while that is not set. */
  readonly gate?: Setting<boolean>;
  /** The guided tour stops here. */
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
    permissions: ['payments.view'],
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

/** Those with a page stack of their own. A view counts its branch by this order. */
export const branchDestinations = destinations.filter(({ fullScreen }) => !fullScreen);

/**
 * Whether the navigation shows a destination. The place itself stays reachable while only the shop's setting hides
 * it: a link or a notification may still lead there.
 */
export function isDestinationVisible(
  { permissions, gate }: Destination,
  held: ReadonlySet<Permission>,
  settings: TenantSettings,
): boolean {
  return mayAny(held, permissions) && (!gate || gate.of(settings));
}
