import { mdiHammerWrench } from '@mdi/js';
import { isolate } from '#core/l10n/isolate.ts';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { Page } from '#core/ui/page/page.tsx';

/** Stands where a screen is still to be built. */
export function PlaceholderPage({ screen, url }: { screen: string; url: string }) {
  return (
    <Page title={screen}>
      <StateView icon={mdiHammerWrench} title={screen} message={isolate(url)} />
    </Page>
  );
}
