import { Spinner } from '#core/ui/actions/spinner.tsx';
import styles from './starting-screen.module.css';

/** While the last session is being read. Mostly that is over before there is anything to see. */
export function StartingScreen() {
  return (
    <main className={styles.page}>
      <h1 className={styles.name}>Tolvanix</h1>
      <Spinner size={32} />
    </main>
  );
}
