import { mdiFlaskOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import type { PageAction } from '#core/ui/page/page-action.ts';
import { loadSample } from '../../../data/sample/load-sample.ts';
import { sampleDataAllowedProvider } from '../../../data/sample/sample-state.ts';
import * as texts from './texts.ts';

/** What an empty list offers: to load the sample if the shop may try it, otherwise to take in a repair. */
export function useFirstRepair(newRepair: PageAction | undefined) {
  const t = useText();
  const container = useContainer();
  const mayLoad = useWatch(currentPermissionsProvider).has('settings.manage');
  const isAllowed = useWatch(sampleDataAllowedProvider).data ?? false;
  const loading = useAction(
    () => container.read(syncWriterProvider).transaction(loadSample, t),
    () => showSnack(container, t(texts.sampleLoaded)),
    { failed: texts.sampleNotLoaded },
  );
  if (!mayLoad || !isAllowed) {
    return {
      message: t(texts.registerFirst),
      action: newRepair,
      actionTestId: 'cases-empty-new',
    };
  }
  return {
    message: `${t(texts.registerFirst)}\n${t(texts.madeUpRepair)}`,
    action: {
      label: t(texts.loadSampleLabel),
      icon: mdiFlaskOutline,
      onPress: loading.run,
      loading: loading.busy,
    },
    actionTestId: 'cases-sample-load',
  };
}
