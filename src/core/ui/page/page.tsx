import { createContext, type ReactNode, useContext } from 'react';
import { useNavigator } from '#core/navigation/navigator.ts';
import { formFactorOf, WidthContext } from '../layout/form-factor.ts';
import { useMeasuredWidth } from '../layout/use-measured-width.ts';
import { AppBar } from './app-bar.tsx';
import { FloatingAction } from './floating-action.tsx';
import styles from './page.module.css';
import type { PageAction } from './page-action.ts';
import { PageHeader } from './page-header.tsx';
import { ShellContext } from './shell.ts';
import { useExtended } from './use-extended.ts';

/** Set inside a page: a page in there is a part of it, with a plain head and nothing of the shell. */
const InsidePage = createContext(false);

export interface PageProps {
  title: string;
  /** Shown after the title. */
  count?: number;
  /** Buttons of the head. On a phone the pinned ones are icons, the others go to the menu. */
  actions?: readonly PageAction[];
  /** Actions that are always in the menu. */
  overflow?: readonly PageAction[];
  /** What one comes here to do: a filled button, on a phone a floating one. */
  primary?: PageAction | undefined;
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
  testId?: string;
}

/**
 * The frame of every screen. It draws its own bar, scrolls in its own box and lays itself out for the width it gets.
 *
 *     <Page
 *       title={t(customers)}
 *       count={rows.length}
 *       primary={{ label: t(newCustomer), icon: mdiPlus, onPress: create }}
 *       actions={[{ label: t(exportLabel), icon: mdiDownload, onPress: exportAll }]}
 *     >
 *       …
 *     </Page>
 */
export function Page({
  title,
  count,
  actions = [],
  overflow = [],
  primary,
  extra,
  footer,
  fill = false,
  bare = false,
  headless = false,
  onBack,
  children,
  testId,
}: PageProps) {
  const navigator = useNavigator();
  const [measure, width] = useMeasuredWidth();
  const [extended, onScroll] = useExtended();
  const inside = useContext(InsidePage);
  const surrounding = useContext(ShellContext);
  const shell = bare || inside ? undefined : surrounding;
  const phone = formFactorOf(width) === 'phone' && !inside;

  const back = onBack ?? (navigator.canPop && !inside ? navigator.back : undefined);
  const bar = { title, count, actions, overflow, onBack: back };
  const floating = (phone ? primary : undefined) ?? (primary ? undefined : shell?.floating);
  const room = {
    '--page-width': `${width}px`,
    '--page-padding': formFactorOf(width) === 'phone' ? '16px' : '24px',
    '--page-end': floating ? '88px' : '0px',
  };
  return (
    <section ref={measure} className={styles.page} style={room} aria-label={title} data-testid={testId}>
      <WidthContext value={width}>
        <ShellContext value={shell}>
          {phone && <AppBar {...bar} />}
          {!phone && !headless && (
            <PageHeader
              {...bar}
              primary={primary}
              extra={extra}
              compact={inside || surrounding !== undefined}
              part={inside}
            />
          )}
        </ShellContext>
        <InsidePage value={true}>
          {phone && extra && <div className={styles.extra}>{extra}</div>}
          <div className={styles.body} onScrollCapture={onScroll}>
            <div className={fill ? styles.fill : styles.content}>{children}</div>
            {floating && <FloatingAction action={floating} extended={extended} />}
          </div>
          {footer}
        </InsidePage>
      </WidthContext>
    </section>
  );
}
