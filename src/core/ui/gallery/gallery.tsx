import type { ComponentType } from 'react';
import styles from './gallery.module.css';

const files = import.meta.glob<Record<string, ComponentType>>('/src/**/*.gallery.tsx', { eager: true });

/**
 * Every component in its states: what `*.gallery.tsx` beside a component exports. `/gallery.html?only=button` shows the
 * files whose path contains that word.
 */
export function Gallery() {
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
