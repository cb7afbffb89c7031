import { mdiFlaskOutline } from '@mdi/js';
import { currentPermissionsProvider, syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { attachmentVaultProvider } from '#core/files/attachment-vault.ts';
import { useText } from '#core/l10n/language.ts';
import { sampleNotice } from '#core/l10n/messages.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { removeSample } from '../../../data/sample/remove-sample.ts';
import { sampleDataLoadedProvider } from '../../../data/sample/sample-state.ts';
import * as texts from './texts.ts';

/** Says that the list contains sample repairs, as long as it does. */
export function SampleBanner() {
  const t = useText();
  const container = useContainer();
  const mayRemove = useWatch(currentPermissionsProvider).has('settings.manage');
  const isLoaded = useWatch(sampleDataLoadedProvider).data ?? false;
  const removal = useAction(
    () => removeAll(container),
    () => showSnack(container, t(texts.samplesRemoved)),
  );
  if (!isLoaded) return null;
  return (
    <Banner
      message={t(sampleNotice)}
      icon={mdiFlaskOutline}
      {...(mayRemove && {
        action: {
          label: t(texts.removeSamples),
          onPress: removal.run,
          loading: removal.busy,
          testId: 'cases-sample-remove',
        },
      })}
      testId="cases-sample-banner"
    />
  );
}

async function removeAll(container: Container): Promise<void> {
  const tenantId = container.read(syncSessionProvider)?.tenantId ?? '';
  const files = await container.read(appDatabaseProvider).transaction(removeSample);
  const vault = container.read(attachmentVaultProvider);
  const variants = ['full', 'thumb'] as const;
  const deleted = files.flatMap((id) => variants.map((variant) => vault.delete(tenantId, id, variant)));
  await Promise.allSettled(deleted);
}
