/*
 * Turns whatever was thrown when the camera was started into a title, an advice and a retry
 * button. The error is first reduced to one of three kinds, which picks the texts in three
 * languages. The caller decides what a retry does, and may replace the advice for a missing camera
 * only.
 */
import { mdiCameraOffOutline, mdiRefresh } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { retry } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { StateView } from '../feedback/state-view.tsx';

const problems = {
  missing: {
    title: text('Aucune caméra trouvée', 'No camera found', 'لم يتم العثور على كاميرا'),
    message: text(
      'Tapez le code, ou utilisez un lecteur de codes-barres.',
      'Type the code, or use a barcode scanner.',
      'اكتب الرمز أو استعمل قارئ الباركود.',
    ),
  },
  refused: {
    title: text('Accès à la caméra refusé', 'Camera access denied', 'تم رفض الوصول إلى الكاميرا'),
    message: text(
      'Autorisez la caméra dans les réglages, puis réessayez.',
      'Allow the camera in the settings, then try again.',
      'اسمح باستعمال الكاميرا في الإعدادات ثم أعد المحاولة.',
    ),
  },
  failed: {
    title: text('La caméra ne répond pas', 'The camera does not respond', 'الكاميرا لا تستجيب'),
    message: text(
      "Une autre application l'utilise peut-être.",
      'Another app may be using it.',
      'ربما يستعملها تطبيق آخر.',
    ),
  },
};

interface CameraProblemProps {
  /**
   * Unknown because it comes from a rejected promise; a value of any type is accepted and at worst
   * shown as `failed`.
   */
  error: unknown;
  /** What to do if there is no camera. By default, to scan or type the code. */
  withoutCamera?: string | undefined;
  onRetry: () => void;
}

/** Explains why there is no picture from the camera, and what to do. */
export function CameraProblem({ error, withoutCamera, onRetry }: CameraProblemProps) {
  const t = useText();
  const kind = kindOf(error);
  const { title, message } = problems[kind];
  return (
    <StateView
      icon={mdiCameraOffOutline}
      title={t(title)}
      message={kind === 'missing' && withoutCamera ? withoutCamera : t(message)}
      action={{ label: t(retry), icon: mdiRefresh, onPress: onRetry }}
      actionVariant="outline"
      testId="camera-problem"
    />
  );
}

/**
 * Decides by the name of a `DOMException`. `OverconstrainedError` counts as `missing`, since no
 * camera meets the constraints. Anything else, such as `NotReadableError` or a plain `Error`,
 * becomes `failed`, so there is always a text to show.
 */
function kindOf(error: unknown): keyof typeof problems {
  const name = error instanceof DOMException ? error.name : '';
  if (name === 'NotAllowedError') return 'refused';
  return name === 'NotFoundError' || name === 'OverconstrainedError' ? 'missing' : 'failed';
}
