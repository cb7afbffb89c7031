import { mdiCloudOffOutline, mdiImageBrokenVariant, mdiImageOutline } from '@mdi/js';
import { isOutOfReach } from '#core/api/api-error.ts';
import { useText } from '#core/l10n/language.ts';
import { loading } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import type { Live } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { Spinner } from '#core/ui/actions/spinner.tsx';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { VisuallyHidden } from '#core/ui/visually-hidden.tsx';
import { attachmentFileProvider } from '../attachment-file.ts';
import type { AttachmentVariant } from '../attachment-vault.ts';
import styles from './photo.module.css';
import { Picture } from './picture.tsx';

const notHere = text(
  "Cette photo n'est pas encore sur cet appareil",
  'This photo is not on this device yet',
  'هذه الصورة ليست على هذا الجهاز بعد',
);
const comesLater = text(
  "Elle s'affichera dès que la connexion revient.",
  'It appears once the connection is back.',
  'ستظهر فور عودة الاتصال.',
);
const notFound = text('Photo introuvable', 'Photo not found', 'الصورة غير موجودة');

interface PhotoProps {
  /** The attachment's id. */
  id: string;
  /** Describes the photo for people who cannot see it. */
  label: string;
  /** `thumb` fills a small box. `full` shows the whole photo, and says why if there is none. */
  variant: AttachmentVariant;
}

/**
 * A photo of the shop, fetched from the server if need be. It fills the box around it.
 *
 *     <div className={styles.thumbnail}><Photo id={photo.id} variant="thumb" label={t(photoNumber, { n })} /></div>
 */
export function Photo({ id, label, variant }: PhotoProps) {
  const thumbnail = useWatch(attachmentFileProvider({ id, variant: 'thumb' }));
  const file = useWatch(attachmentFileProvider({ id, variant }));
  // The thumbnail stands in until the photo has arrived.
  const source = file.data ?? thumbnail.data;
  if (source) return <Picture source={source} label={label} cropped={variant === 'thumb'} />;
  if (variant === 'full') return <LargePlaceholder id={id} file={file} />;
  return (
    <div className={styles.small} role="img" aria-label={label} data-loading={file.status === 'loading'}>
      <Icon path={isOffline(file) ? mdiCloudOffOutline : mdiImageOutline} size={24} />
    </div>
  );
}

function LargePlaceholder({ id, file }: { id: string; file: Live<unknown> }) {
  const t = useText();
  const container = useContainer();
  const reload = () => container.refresh(attachmentFileProvider({ id, variant: 'full' }));
  if (file.status === 'loading') {
    return (
      <div className={styles.large} role="status">
        <Spinner size={32} />
        <VisuallyHidden>{t(loading)}</VisuallyHidden>
      </div>
    );
  }
  if (!isOffline(file)) {
    return <LoadErrorView icon={mdiImageBrokenVariant} title={t(notFound)} onRetry={reload} />;
  }
  return (
    <LoadErrorView icon={mdiCloudOffOutline} title={t(notHere)} detail={t(comesLater)} onRetry={reload} />
  );
}

function isOffline(file: Live<unknown>): boolean {
  return file.status === 'error' && isOutOfReach(file.error);
}
