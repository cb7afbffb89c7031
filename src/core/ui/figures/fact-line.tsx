import { Fragment } from 'react';
import { ownWords } from '../own-words.tsx';
import { WholeCodes } from '../whole-codes.tsx';
import styles from './fact-line.module.css';

/**
 * Facts from `joinFacts` in a line. It only breaks between two facts, and then without a dot at the end.
 *
 *     <FactLine>{joinFacts([format.time(receivedAt), receivedByName])}</FactLine>
 */
export function FactLine({ children }: { children: string }) {
  const facts = children.split(' · ');
  if (facts.length === 1 || children.includes('\n')) {
    return ownWords(children, <WholeCodes>{children}</WholeCodes>);
  }
  return (
    <span className={styles.line}>
      <span className={styles.facts}>
        {facts.map((fact, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two facts can be the same
          <Fragment key={index}>
            {index > 0 && ' '}
            <span className={styles.fact}>
              {index > 0 && <span className={styles.dot}>{'· '}</span>}
              <WholeCodes>{fact}</WholeCodes>
            </span>
          </Fragment>
        ))}
      </span>
    </span>
  );
}
