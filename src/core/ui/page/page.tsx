import { PageFrame, type PageFrameProps } from './page-frame.tsx';
import { PageSpace } from './page-space.tsx';

export interface PageProps extends PageFrameProps {
  /** How wide the content is at most, in pixels: it begins where every page does. */
  maxWidth?: number | undefined;
  testId?: string | undefined;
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
export function Page({ maxWidth, testId, ...frame }: PageProps) {
  return (
    <PageSpace title={frame.title} maxWidth={maxWidth} testId={testId}>
      <PageFrame {...frame} />
    </PageSpace>
  );
}
