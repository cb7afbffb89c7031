import { mdiPaperclip } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { Icon } from '#core/ui/icon.tsx';
import type { TicketMessage } from '../../data/ticket.ts';
import { support } from '../../texts.ts';
import styles from './message-bubble.module.css';

/** One message. Those of the shop are aligned to the end of the line. */
export function MessageBubble({ message }: { message: TicketMessage }) {
  const t = useText();
  const { isFromSupport, author = isFromSupport ? t(support) : undefined, body, attachments } = message;
  return (
    <li className={isFromSupport ? styles.bubble : `${styles.bubble} ${styles.own}`}>
      {author && <strong className={styles.author}>{author}</strong>}
      {body && (
        <p className={styles.body} dir="auto">
          {body}
        </p>
      )}
      {attachments.map((name, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two files may have the same name
        <span key={index} className={styles.file}>
          <Icon path={mdiPaperclip} size={16} />
          <bdi>{name}</bdi>
        </span>
      ))}
    </li>
  );
}
