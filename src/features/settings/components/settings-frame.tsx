import type { ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import { useWidth } from '#core/ui/layout/form-factor.ts';
import { InsidePage, PageSpace } from '#core/ui/page/page-space.tsx';
import * as texts from '../texts.ts';
import { SectionTabs } from './section-list.tsx';
import styles from './settings-frame.module.css';
import type { SettingsSectionKey } from './settings-sections.ts';

/** The width from which the sections are shown beside the open page. */
export const TWO_PANES = 960;

interface SettingsFrameProps {
  section: SettingsSectionKey;
  /** The content: a page. */
  children?: ReactNode;
}

/**
 * The frame around all pages of the settings. Only needed for pages that do not use `SettingsPage`.
 *
 *     <SettingsFrame section="printers"><FormPage … /></SettingsFrame>
 */
export function SettingsFrame(props: SettingsFrameProps) {
  return (
    <PageSpace title={useText()(texts.settings)} isFrame>
      <SettingsPanes {...props} />
    </PageSpace>
  );
}

/**
 * The sections beside the open page, which keeps its position in the React tree at any width: input survives when the window is
 * resized.
 */
export function SettingsPanes({ section, children }: SettingsFrameProps) {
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
