import { PageFrame, type PageFrameProps } from './page-frame.tsx';
import { PageSpace } from './page-space.tsx';

export interface PageProps extends PageFrameProps {
  /** The greatest width of the content, in pixels. The side where reading starts stays where it is. */
  maxWidth?: number | undefined;
  testId?: string | undefined;
}

/**
 * The frame of every screen. It draws the bar, scrolls by itself, and adapts to the available width.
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
export function Page({ maxWidth, testId, ...frame }: PageProps) {
  return (
    <PageSpace title={frame.title} maxWidth={maxWidth} testId={testId}>
      <PageFrame {...frame} />
    </PageSpace>
  );
}
