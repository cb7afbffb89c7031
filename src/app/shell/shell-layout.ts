import type { FormFactor } from '#core/ui/layout/form-factor.ts';
import type { DestinationKey } from '../routes/destinations.ts';

/** Labels beside the icons, labels below them, or icons only. */
export type SideNavMode = 'expanded' | 'rail' | 'collapsed';

interface Situation {
  formFactor: FormFactor;
  windows: boolean;
  /** Whether the user has made the side navigation narrow. */
  isCollapsed: boolean;
  mayCreate: boolean;
  current: DestinationKey | undefined;
}

interface ShellLayout {
  /** Undefined on phones, which have a bottom bar instead. */
  sideNav: SideNavMode | undefined;
  canCollapse: boolean;
  /** The button for a new repair: below the navigation, or floating above the page on phones. */
  newRepair: 'foot' | 'floating' | undefined;
}

export function shellLayout({
  formFactor,
  windows,
  isCollapsed,
  mayCreate,
  current,
}: Situation): ShellLayout {
  if (formFactor === 'phone') {
    const floats = mayCreate && (current === 'dashboard' || current === 'cases');
    return { sideNav: undefined, canCollapse: false, newRepair: floats ? 'floating' : undefined };
  }
  const desktop = formFactor === 'desktop';
  const canCollapse = desktop && !windows;
  const narrow = windows ? 'collapsed' : 'rail';
  const wide = canCollapse && isCollapsed ? 'collapsed' : 'expanded';
  return { sideNav: desktop ? wide : narrow, canCollapse, newRepair: mayCreate ? 'foot' : undefined };
}
