import type { ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import { useWidth } from '#core/ui/layout/form-factor.ts';
import { InsidePage, PageSpace } from '#core/ui/page/page-space.tsx';
import * as texts from '../texts.ts';
import { SectionTabs } from './section-list.tsx';
import styles from './settings-frame.module.css';
import type { SettingsSectionKey } from './settings-sections.ts';

/** From this width on, the sections stand beside the page that is open. */
export const TWO_PANES = 960;

interface SettingsFrameProps {
  section: SettingsSectionKey;
  /** A page. */
  children: ReactNode;
}

/**
 * Around every page of the settings, for those that are no `SettingsPage`.
 *
 *     <SettingsFrame section="printers"><FormPage … /></SettingsFrame>
 */
export function SettingsFrame(props: SettingsFrameProps) {
  return (
    <PageSpace title={useText()(texts.settings)}>
      <Panes {...props} />
    </PageSpace>
  );
}

/** The page keeps its place in the tree, and with it what was filled in, when the window gets narrower. */
function Panes({ section, children }: SettingsFrameProps) {
  const isWide = useWidth() >= TWO_PANES;
  return (
    <div className={styles.panes} data-testid={isWide ? 'settings-split' : undefined}>
      {isWide && <SectionTabs selected={section} />}
      <div className={styles.page}>
        <InsidePage value={isWide}>{children}</InsidePage>
      </div>
    </div>
  );
}
