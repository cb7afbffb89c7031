import type { ComponentType } from 'react';
import { useWindowScanner } from '../scan/use-window-scanner.ts';
import styles from './gallery.module.css';

const files = import.meta.glob<Record<string, ComponentType>>('/src/**/*.gallery.tsx', { eager: true });

/**
 * Shows every component in its states, as exported by the `*.gallery.tsx` next to it. `/gallery.html?only=button` shows the
 * files with that word in their path.
 */
export function Gallery() {
  useWindowScanner(() => {});
  const only = new URLSearchParams(location.search).get('only') ?? '';
  return (
    <main className={styles.gallery}>
      {Object.entries(files)
        .filter(([path]) => path.includes(only))
        .map(([path, components]) => (
          <section key={path} className={styles.section}>
            <h2>{path.replace(/^.*\/|\.gallery\.tsx$/g, '')}</h2>
            {Object.entries(components).map(([name, Component]) => (
              <Component key={name} />
            ))}
          </section>
        ))}
    </main>
  );
}
