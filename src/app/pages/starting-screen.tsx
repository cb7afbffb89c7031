import { Spinner } from '#core/ui/actions/spinner.tsx';
import styles from './starting-screen.module.css';

/** Shown while the last session is read. Usually that takes too little time to see anything. */
export function StartingScreen() {
  return (
    <main className={styles.page}>
      <h1 className={styles.name}>Tolvanix</h1>
      <Spinner size={32} />
    </main>
  );
}
