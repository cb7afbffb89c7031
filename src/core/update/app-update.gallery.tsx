/*
 * Renders the two update notices as gallery samples. Each sits in its own `SampleApp`, whose
 * override fixes the update state, so both can be seen without an answer from a server.
 */
import { override } from '#core/providers/index.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { SampleApp } from '#core/ui/gallery/sample-app.tsx';
import { appUpdateProvider } from './app-update.ts';
import { AppUpdateBanner } from './app-update-banner.tsx';
import { UpdateRequiredView } from './update-required-view.tsx';

/**
 * Has to be https, since `updateAddress` passes over other schemes.
 */
const downloadUrl = 'https://app.example/tolvanix.apk';

export function AppUpdateGallery() {
  return (
    <>
      <Sample name="recommended" wide>
        <SampleApp overrides={[override(appUpdateProvider, () => ({ kind: 'recommended', downloadUrl }))]}>
          <AppUpdateBanner />
        </SampleApp>
      </Sample>
      <Sample name="required" wide>
        <SampleApp overrides={[override(appUpdateProvider, () => ({ kind: 'required', downloadUrl }))]}>
          <UpdateRequiredView />
        </SampleApp>
      </Sample>
    </>
  );
}
