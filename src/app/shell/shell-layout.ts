import type { FormFactor } from '#core/ui/layout/form-factor.ts';
import type { DestinationKey } from '../routes/destinations.ts';

/** With labels beside the icons, with labels below them, or with icons alone. */
export type SideNavMode = 'expanded' | 'rail' | 'collapsed';

interface Situation {
  formFactor: FormFactor;
  windows: boolean;
  /** The user has made the side navigation narrow. */
  isCollapsed: boolean;
  mayCreate: boolean;
  current: DestinationKey | undefined;
}

interface ShellLayout {
  /** None on a phone, which has a bottom bar. */
  sideNav: SideNavMode | undefined;
  canCollapse: boolean;
  /** Where a new repair is started: at the foot of the navigation or, on a phone, on a button over the page. */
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
