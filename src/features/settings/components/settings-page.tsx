import type { ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import { formWidths } from '#core/ui/form/form-body.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Page, type PageProps } from '#core/ui/page/page.tsx';
import * as texts from '../texts.ts';
import { SettingsFrame } from './settings-frame.tsx';
import { type SettingsSectionKey, sectionLabel } from './settings-sections.ts';

interface SettingsPageProps extends Pick<PageProps, 'primary' | 'onBack' | 'onlyText' | 'testId'> {
  section: SettingsSectionKey;
  /** Only for pages below a section. The section's own page has its name. */
  title?: string;
  /** Whether these settings are changed on the shop's website. */
  readOnly?: boolean;
  children: ReactNode;
}

/**
 * A page of the settings.
 *
 *     <SettingsPage section="shop" readOnly>
 *       <SettingsGroup title={t(texts.identity)}>
 *         <SettingsValue label={t(texts.name)} value={shop.name} />
 *       </SettingsGroup>
 *     </SettingsPage>
 */
export function SettingsPage({ section, title, readOnly = false, children, ...page }: SettingsPageProps) {
  const t = useText();
  return (
    <SettingsFrame section={section}>
      <Page title={title ?? t(sectionLabel(section))} {...page} maxWidth={formWidths[2]}>
        {readOnly && <ReadOnlyNote />}
        {children}
      </Page>
    </SettingsFrame>
  );
}

/** Explains that the settings below are changed on the website. */
export function ReadOnlyNote() {
  return <Note testId="settings-read-only">{useText()(texts.readOnly)}</Note>;
}
