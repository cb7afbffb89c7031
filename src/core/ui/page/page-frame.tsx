import { type ReactNode, useContext } from 'react';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useIsLow } from '../layout/form-factor.ts';
import { rem } from '../layout/text-size.ts';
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
  /** The title in a phone's bar, which has room for one short word and the count. */
  shortTitle?: string | undefined;
  /** Shown after the title. */
  count?: number;
  /** The buttons in the header. On a phone the pinned ones are icons, and the others go to the menu. */
  actions?: readonly PageAction[];
  /** Actions that are always in the menu. */
  overflow?: readonly PageAction[];
  /** The page's main action: a filled button, or a floating one on a phone. */
  primary?: PageAction | undefined;
  /** The content offers the main action too, so a phone's floating button only shows the icon. */
  primaryInContent?: boolean;
  /** A search field or filter, next to the actions, or above the content on a phone. */
  extra?: ReactNode;
  /** Always visible below the content, such as a `SaveBar`. */
  footer?: ReactNode;
  /** The content fills the height and scrolls by itself, like a long list. */
  fill?: boolean;
  /** There is nothing to press in the content. The keys that scroll then work in the content itself. */
  onlyText?: boolean;
  /** Leaves out the shell's actions. */
  bare?: boolean;
  /** For content with a header of its own on wide screens. */
  headless?: boolean;
  /** Called instead of returning to the page below. */
  onBack?: (() => unknown) | undefined;
  children: ReactNode;
}

/** A page's bars, around its content. */
export function PageFrame(props: PageFrameProps) {
  const { title, count, actions = [], overflow = [], primary, extra, footer, fill, children } = props;
  const navigator = useNavigator();
  const [extended, onScroll] = useExtended();
  const isPart = useContext(InsidePage);
  const surrounding = useContext(ShellContext);
  const shell = props.bare || isPart ? undefined : surrounding;
  const phone = useHasAppBar();
  const isLow = useIsLow();

  const onBack = props.onBack ?? (navigator.canPop && !isPart ? navigator.back : undefined);
  const bar = { title, shortTitle: props.shortTitle, count, actions, overflow, onBack };
  // A record has its next step at the foot, and a floating button would cover its details.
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
        <div className={styles.body} style={floating && { '--page-end': rem(88) }} onScrollCapture={onScroll}>
          <div className={fill ? styles.fill : styles.content} tabIndex={props.onlyText ? 0 : undefined}>
            {children}
          </div>
          {floating && (
            <FloatingAction
              action={floating}
              extended={!lent && !props.primaryInContent && !isLow && extended}
            />
          )}
        </div>
        {footer}
      </InsidePage>
    </>
  );
}
