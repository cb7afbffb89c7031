/*
 * Defines the sections of the settings and decides which of them a member sees. One constant list
 * gives the order, paths, icons and labels, and the type of the keys is derived from it. The
 * provider filters that list by the SMS gateway, the session and the permissions, and works again
 * when one of them changes.
 */
import {
  mdiBellOutline,
  mdiDatabaseSyncOutline,
  mdiFaceAgent,
  mdiLockOutline,
  mdiMessageOutline,
  mdiPrinterOutline,
  mdiShieldAccountOutline,
  mdiStorefrontOutline,
  mdiSwapVertical,
  mdiTranslate,
} from '@mdi/js';
import { currentPermissionsProvider, currentSessionProvider } from '#core/auth/session.ts';
import type { Text } from '#core/l10n/text.ts';
import { service } from '#core/providers/index.ts';
import { smsGatewayProvider } from '#features/messages/data/index.ts';
import { supportPath } from '#features/support/index.ts';
import * as paths from '../paths.ts';
import { sections as labels } from '../texts.ts';

interface SettingsSection {
  readonly key: string;
  readonly path: string;
  readonly icon: string;
  readonly label: Text;
  /** Whether its page is outside of the settings. */
  readonly opensOwnPage?: true;
}

/**
 * The order here is the order on screen. The const assertion keeps each key as a literal for the
 * type below, while satisfies still checks every entry.
 */
const sections = [
  { key: 'shop', path: paths.shopSettingsPath, icon: mdiStorefrontOutline, label: labels.shop },
  { key: 'printers', path: paths.printersPath, icon: mdiPrinterOutline, label: labels.printers },
  { key: 'language', path: paths.languageSettingsPath, icon: mdiTranslate, label: labels.language },
  { key: 'devices', path: paths.deviceSettingsPath, icon: mdiDatabaseSyncOutline, label: labels.devices },
  {
    key: 'notifications',
    path: '/notifications',
    icon: mdiBellOutline,
    label: labels.notifications,
    opensOwnPage: true,
  },
  { key: 'security', path: paths.securitySettingsPath, icon: mdiLockOutline, label: labels.security },
  {
    key: 'roles',
    path: '/users/roles',
    icon: mdiShieldAccountOutline,
    label: labels.roles,
    opensOwnPage: true,
  },
  { key: 'sms', path: paths.smsSettingsPath, icon: mdiMessageOutline, label: labels.sms },
  { key: 'import-export', path: paths.importExportPath, icon: mdiSwapVertical, label: labels.importExport },
  { key: 'support', path: supportPath, icon: mdiFaceAgent, label: labels.support, opensOwnPage: true },
] as const satisfies readonly SettingsSection[];

export type SettingsSectionKey = (typeof sections)[number]['key'];
/**
 * Widens the entries to the common shape, so that opensOwnPage can be read on each of them, but
 * keeps the exact keys.
 */
type ListedSection = SettingsSection & { readonly key: SettingsSectionKey };

/**
 * Looks in the full list, not the filtered one, so a section hidden from the member still has its
 * label. The key type comes from that list, so an entry is found.
 */
export function sectionLabel(key: SettingsSectionKey): Text {
  return sections.find((section) => section.key === key)!.label;
}

/** The sections that the member can open. Wide screens begin with the first one. */
export const settingsSectionsProvider = service('settingsSections', (ref): readonly ListedSection[] => {
  // Each condition hides its section until the answer is known: without gateway data, isEligible
  // is undefined and sms stays hidden.
  const isHidden: Partial<Record<SettingsSectionKey, boolean>> = {
    sms: !ref.watch(smsGatewayProvider).data?.isEligible,
    'import-export': !ref.watch(currentSessionProvider)?.user.isOwner,
    roles: !ref.watch(currentPermissionsProvider).has('roles.manage'),
  };
  // A section without an entry above, such as shop, gives undefined and is therefore shown.
  return sections.filter(({ key }) => !isHidden[key]);
});
