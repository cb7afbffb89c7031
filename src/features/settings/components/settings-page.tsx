import type { ReactNode } from 'react';
import { useText } from '#core/l10n/language.ts';
import { formWidths } from '#core/ui/form/form-body.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Page, type PageProps } from '#core/ui/page/page.tsx';
import type { SettingsSectionKey } from '../data/settings-sections.ts';
import * as texts from '../texts.ts';
import { SettingsFrame } from './settings-frame.tsx';

interface SettingsPageProps extends Pick<PageProps, 'title' | 'primary' | 'onBack' | 'testId'> {
  section: SettingsSectionKey;
  /** What it shows is changed on the shop's website. */
  readOnly?: boolean;
  children: ReactNode;
}

/**
 * A section of the settings.
 *
 *     <SettingsPage section="shop" title={t(texts.shop)} readOnly>
 *       <SettingsGroup title={t(texts.identity)}>
 *         <SettingsValue label={t(texts.name)} value={shop.name} />
 *       </SettingsGroup>
 *     </SettingsPage>
 */
export function SettingsPage({ section, readOnly = false, children, ...page }: SettingsPageProps) {
  return (
    <SettingsFrame section={section}>
      <Page {...page} maxWidth={formWidths[2]}>
        {readOnly && <ReadOnlyNote />}
        {children}
      </Page>
    </SettingsFrame>
  );
}

/** Before the first of the settings that the website changes, where others stand above them. */
export function ReadOnlyNote() {
  return <Note testId="settings-read-only">{useText()(texts.readOnly)}</Note>;
}
