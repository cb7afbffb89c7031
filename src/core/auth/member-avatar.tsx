import { rem } from '#core/ui/layout/text-size.ts';
import styles from './member-avatar.module.css';

/** The initials of a name in a circle. Screen readers skip it, as the name stands beside it. */
export function MemberAvatar({ name, radius }: { name: string; radius: number }) {
  const words = name.split(/\s+/).filter(Boolean).slice(0, 2);
  const initials = words
    .map((word) => [...word][0]?.toLocaleUpperCase())
    // Keeps Arabic initials from joining into one word.
    .join('\u200c');
  return (
    <span
      className={styles.avatar}
      style={{ width: rem(radius * 2), height: rem(radius * 2), fontSize: rem(radius * 0.7) }}
      aria-hidden="true"
    >
      {initials}
    </span>
  );
}
