import { createContext, type ReactNode, useContext } from 'react';
import { type Action, type Intent, IntentButton } from '../actions/intent-button.tsx';
import card from './card.module.css';
import { Note } from './note.tsx';
import styles from './section.module.css';
import { TabName } from './tabs.tsx';

interface SectionProps {
  title?: string | undefined;
  /** Beside the title's end: a badge, a figure, a code. */
  end?: ReactNode;
  /** What one can do here. */
  action?: (Action & { intent?: Intent }) | false | undefined;
  /** `Facts` about all of it, between the title and the content. */
  facts?: ReactNode;
  /** Said in place of the content while there is none. */
  empty?: string | false | undefined;
  /** Without a frame, for a section that consists of cards. One in the frame of another has none anyway. */
  open?: boolean;
  children?: ReactNode;
  testId?: string | undefined;
}

/** What a section stands in: another one, whose title is of higher rank, and which may have a frame already. */
const Around = createContext<'section' | 'frame' | undefined>(undefined);

/**
 * A part of a page, with its title, its action and its facts where every other section has them.
 *
 *     <Section
 *       title={t(texts.payments)}
 *       action={mayPay && { label: t(texts.newPayment), icon: mdiPlus, onPress: pay }}
 *       facts={<Facts>…</Facts>}
 *       empty={payments.length === 0 && t(texts.noPayments)}
 *     >
 *       …
 *     </Section>
 */
export function Section({ title, end, action, facts, empty, open = false, children, testId }: SectionProps) {
  const around = useContext(Around);
  const Title = around ? 'h3' : 'h2';
  const isNamed = useContext(TabName) === title || !title;
  const framed = `${card.card} ${styles.framed}`;
  return (
    <Around value={open && around !== 'frame' ? 'section' : 'frame'}>
      <section
        className={around === 'frame' ? styles.part : open ? styles.open : framed}
        aria-label={title}
        data-testid={testId}
      >
        {(!isNamed || end || action) && (
          <header className={styles.header}>
            {!isNamed && <Title className={styles.title}>{title}</Title>}
            {end}
            {action && <IntentButton variant="outline" size="m" {...action} leadsOn />}
          </header>
        )}
        {facts && <div className={styles.facts}>{facts}</div>}
        {empty ? <Note size="m">{empty}</Note> : children}
      </section>
    </Around>
  );
}
