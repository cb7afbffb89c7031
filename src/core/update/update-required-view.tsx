/*
 * Tells the user that this version is no longer supported and offers the download. The view does
 * not look at the update state itself, so whoever renders it decides when it appears. It watches
 * the address, which changes with the state, and passes no way to dismiss the message.
 */
import { mdiDownload, mdiUpdate } from '@mdi/js';
import { openUrlProvider } from '#core/device/capabilities.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { updateAddressProvider } from './update-address.ts';

const updateRequired = text('Mise à jour requise', 'Update required', 'التحديث مطلوب');
const tooOld = text(
  "Cette version de l'application n'est plus prise en charge. Installez la dernière version pour continuer.",
  'This version of the app is no longer supported. Install the latest version to continue.',
  'هذا الإصدار من التطبيق لم يعد مدعومًا. ثبّت أحدث إصدار للمتابعة.',
);
const downloadUpdate = text('Télécharger la mise à jour', 'Download the update', 'تنزيل التحديث');

/** The only screen that is left when the server no longer accepts this version. */
export function UpdateRequiredView() {
  const t = useText();
  const container = useContainer();
  const address = useWatch(updateAddressProvider);
  // With no address the message stands alone, without a button.
  const action = address
    ? {
        label: t(downloadUpdate),
        icon: mdiDownload,
        // The opener is read on press, not watched, because rendering does not depend on it.
        onPress: () => container.read(openUrlProvider)(address),
        testId: 'auth.blocked.update_download',
      }
    : undefined;
  return (
    <StateView
      icon={mdiUpdate}
      title={t(updateRequired)}
      message={t(tooOld)}
      action={action}
      testId="auth.blocked.update"
    />
  );
}
