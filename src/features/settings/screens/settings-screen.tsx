/*
 * Decides by the available width what the settings open with. Below `TWO_PANES` it shows the list
 * of sections as a page; from that width on it shows the first suitable section in panes and moves
 * the route to that section.
 */
import { useEffect } from 'react';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { formWidths } from '#core/ui/form/form-body.tsx';
import { useWidth } from '#core/ui/layout/form-factor.ts';
import { Page } from '#core/ui/page/page.tsx';
import { PageSpace } from '#core/ui/page/page-space.tsx';
import { SectionList } from '../components/section-list.tsx';
import { SettingsPanes, TWO_PANES } from '../components/settings-frame.tsx';
import { settingsSectionsProvider } from '../components/settings-sections.ts';
import * as texts from '../texts.ts';

/** The start page of the settings. On wide screens, the first section is already open. */
export function SettingsScreen() {
  return (
    <PageSpace title={useText()(texts.settings)}>
      <Sections />
    </PageSpace>
  );
}

function Sections() {
  const t = useText();
  const navigator = useNavigator();
  const isWide = useWidth() >= TWO_PANES;
  // Sections that open a page of their own are passed over. If no other section is left, this is
  // undefined and the list appears on wide screens too.
  const first = useWatch(settingsSectionsProvider).find(({ opensOwnPage }) => !opensOwnPage);
  useEffect(() => {
    // Replaces the entry instead of pushing one: otherwise going back would return here, and this
    // effect would send the user forward again.
    if (isWide && first) navigator.replace(first.path);
  }, [isWide, first, navigator]);
  // Draws the panes in the same render, before the effect has changed the route, so the list does
  // not flash up first.
  if (isWide && first) return <SettingsPanes section={first.key} />;
  return (
    <Page title={t(texts.settings)} maxWidth={formWidths[2]}>
      <SectionList />
    </Page>
  );
}
