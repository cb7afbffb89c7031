import { createContext, type ReactNode, useContext } from 'react';
import { type Action, type Intent, IntentButton } from '../actions/intent-button.tsx';
import card from './card.module.css';
import { Note } from './note.tsx';
import styles from './section.module.css';
import { TabName } from './tabs.tsx';

interface SectionProps {
  title?: string | undefined;
  /** Shown at the end of the title's line: a badge, a figure, a code. */
  end?: ReactNode;
  /** The section's main action. */
  action?: (Action & { intent?: Intent }) | false | undefined;
  /** `Facts` about the whole section, between the title and the content. */
  facts?: ReactNode;
  /** Shown in place of missing content. */
  empty?: string | false | undefined;
  /** Leaves out the frame, for a section that consists of cards. A section within a framed one never has a frame. */
  open?: boolean;
  children?: ReactNode;
  testId?: string | undefined;
}

/** Whether this section is within another one, whose title then has a higher rank, and whether that has a frame. */
const Around = createContext<'section' | 'frame' | undefined>(undefined);

/**
 * A part of a page, with its title, action and facts in the usual places.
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
        // Several cards can have a part with the same title. It is no place to go to, only a heading.
        aria-label={around === 'frame' ? undefined : title}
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
