/*
 * Draws placeholders for content that is loading. `Skeleton` looks up a shape by variant and
 * repeats it `count` times; the shapes are put together from `Line` and `Circle`, which set their
 * sizes inline. Screen readers get only the hidden loading text, as the shapes are hidden from
 * them.
 */
import { useText } from '#core/l10n/language.ts';
import { loading } from '#core/l10n/messages.ts';
import { VisuallyHidden } from '../visually-hidden.tsx';
import styles from './skeleton.module.css';

export interface SkeletonProps {
  /**
   * Each variant is both a key of `shapes` and a class name in the stylesheet, so a new one needs
   * an entry in `shapes` too.
   */
  variant: 'list' | 'cards' | 'detail';
  /** The number of rows, cards or sections. */
  count: number;
  /** By default that of a page: 16 px, or 24 px from a width of 600 px on. */
  padding?: number;
  testId?: string;
}

/**
 * Every shape is rendered with `odd`, but only `Row` makes use of it.
 */
const shapes = { list: Row, cards: Card, detail: Section };

/**
 * Grey shapes in place of content that is still loading.
 *
 *     if (!cases.data) return <Skeleton variant="list" count={8} />;
 */
export function Skeleton({ variant, count, padding, testId }: SkeletonProps) {
  const t = useText();
  const Shape = shapes[variant];
  return (
    <div className={styles.skeleton} role="status" data-testid={testId}>
      <VisuallyHidden>{t(loading)}</VisuallyHidden>
      <div className={styles.page} style={{ padding }} aria-hidden="true">
        <div className={`${styles.body} ${styles[variant]}`}>
          {variant === 'detail' && <Header />}
          {Array.from({ length: count }, (_, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the shapes have nothing but their place
            <Shape key={index} odd={index % 2 === 1} />
          ))}
        </div>
      </div>
    </div>
  );
}

/**
 * Alternating widths keep the list from looking like a solid block: the first row has lines of 60%
 * and 35%, the second of 50% and 45%.
 */
function Row({ odd }: { odd: boolean }) {
  return (
    <div className={styles.row}>
      <Circle size={40} />
      <div className={styles.lines}>
        <Line width={odd ? '50%' : '60%'} height={16} />
        <Line width={odd ? '45%' : '35%'} />
      </div>
      <Line width={64} />
    </div>
  );
}

function Card() {
  return (
    <div className={styles.card}>
      <Line width="55%" height={16} after={12} />
      <Line width="90%" />
      <Line width="70%" after={16} />
      <Line width={96} height={20} />
    </div>
  );
}

/**
 * Comes on top of `count`: a detail skeleton with a count of 2 has this header and two sections.
 */
function Header() {
  return (
    <div className={`${styles.card} ${styles.row}`}>
      <Circle size={48} />
      <div className={styles.lines}>
        <Line width="50%" height={20} />
        <Line width="30%" />
      </div>
      <Line width={96} height={24} />
    </div>
  );
}

function Section() {
  return (
    <div className={styles.card}>
      <Line width="25%" height={16} after={16} />
      <Line width="90%" after={12} />
      <Line width="75%" after={12} />
      <Line width="60%" after={12} />
    </div>
  );
}

/**
 * Numbers are pixels, and strings such as `50%` are relative to the parent. `after` is the gap
 * below the line.
 */
function Line({
  width,
  height = 12,
  after = 8,
}: {
  width: number | string;
  height?: number;
  after?: number;
}) {
  return <div className={styles.bone} style={{ width, height, marginBlockEnd: after }} />;
}

function Circle({ size }: { size: number }) {
  return <div className={styles.bone} style={{ width: size, height: size, borderRadius: '50%' }} />;
}
