import { type ReactNode, useContext } from 'react';
import { useNavigator } from '#core/navigation/navigator.ts';
import { AppBar } from './app-bar.tsx';
import { FloatingAction } from './floating-action.tsx';
import type { PageAction } from './page-action.ts';
import styles from './page-frame.module.css';
import { PageHeader } from './page-header.tsx';
import { InsidePage, useHasAppBar } from './page-space.tsx';
import { ShellContext } from './shell.ts';
import { useExtended } from './use-extended.ts';

export interface PageFrameProps {
  title: string;
  /** Takes its place in the bar of a phone, which has room for one short word and the count. */
  shortTitle?: string | undefined;
  /** Shown after the title. */
  count?: number;
  /** Buttons of the head. On a phone the pinned ones are icons, the others go to the menu. */
  actions?: readonly PageAction[];
  /** Actions that are always in the menu. */
  overflow?: readonly PageAction[];
  /** What one comes here to do: a filled button, on a phone a floating one. */
  primary?: PageAction | undefined;
  /** The content offers the same in words: on a phone its icon floats alone. */
  primaryInContent?: boolean;
  /** A search field or a filter, beside the actions or, on a phone, above the content. */
  extra?: ReactNode;
  /** Stays below the content, such as a `SaveBar`. */
  footer?: ReactNode;
  /** The content takes the whole height and scrolls by itself, as a long list does. */
  fill?: boolean;
  /** Keeps the shell's actions out of this page. */
  bare?: boolean;
  /** For content that brings its own head on wide screens. */
  headless?: boolean;
  /** In place of going back to the page below. */
  onBack?: (() => unknown) | undefined;
  children: ReactNode;
}

/** The bars of a page around its content. */
export function PageFrame(props: PageFrameProps) {
  const { title, count, actions = [], overflow = [], primary, extra, footer, fill, children } = props;
  const navigator = useNavigator();
  const [extended, onScroll] = useExtended();
  const isPart = useContext(InsidePage);
  const surrounding = useContext(ShellContext);
  const shell = props.bare || isPart ? undefined : surrounding;
  const phone = useHasAppBar();

  const onBack = props.onBack ?? (navigator.canPop && !isPart ? navigator.back : undefined);
  const bar = { title, shortTitle: props.shortTitle, count, actions, overflow, onBack };
  // A record has its next step at the foot, and details under whatever would float.
  const lent = primary || props.headless ? undefined : shell?.floating;
  const floating = lent ?? (phone ? primary : undefined);
  return (
    <>
      <ShellContext value={shell}>
        {phone && <AppBar {...bar} />}
        {!phone && !props.headless && (
          <PageHeader
            {...bar}
            primary={primary}
            extra={extra}
            compact={isPart || surrounding !== undefined}
            part={isPart}
          />
        )}
      </ShellContext>
      <InsidePage value={true}>
        {phone && extra && <div className={styles.extra}>{extra}</div>}
        <div className={styles.body} style={floating && { '--page-end': '88px' }} onScrollCapture={onScroll}>
          <div className={fill ? styles.fill : styles.content}>{children}</div>
          {floating && (
            <FloatingAction action={floating} extended={!lent && !props.primaryInContent && extended} />
          )}
        </div>
        {footer}
      </InsidePage>
    </>
  );
}
