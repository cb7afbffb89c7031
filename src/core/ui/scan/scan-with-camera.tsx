import { useText } from '#core/l10n/language.ts';
import { scan } from '#core/l10n/messages.ts';
import type { Container } from '#core/providers/index.ts';
import { ModalScaffold } from '../modal/modal-scaffold.tsx';
import { useClose } from '../modal/modal-scope.ts';
import { showModal } from '../modal/show-modal.ts';
import { CameraView } from './camera-view.tsx';
import styles from './scan-with-camera.module.css';

/**
 * Opens the camera and returns the first code that it reads; undefined if the user leaves.
 *
 *     const code = await scanWithCamera(container);
 */
export function scanWithCamera(container: Container): Promise<string | undefined> {
  return showModal<string>(container, <ScanPage />, { fullScreenOnPhone: true });
}

function ScanPage() {
  const t = useText();
  const close = useClose<string>();
  return (
    // Dark in both themes, like the camera's picture.
    <div className={styles.page} data-theme="dark">
      <ModalScaffold title={t(scan)}>
        <div className={styles.camera}>
          <CameraView onCode={close} />
        </div>
      </ModalScaffold>
    </div>
  );
}
