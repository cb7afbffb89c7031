/*
 * Shows the title bar in two samples: with an in-memory window and a search that does nothing, and
 * with neither, where the window provider keeps its default and onSearch is undefined, which hides
 * the field.
 */
import { desktopWindowProvider } from '#core/device/capabilities.ts';
import { override } from '#core/providers/index.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { SampleApp } from '#core/ui/gallery/sample-app.tsx';
import { memoryWindow } from '#platform/desktop-window.ts';
import { TitleBar } from './title-bar.tsx';

export function TitleBarGallery() {
  return (
    <>
      <Sample name="a window of its own" wide>
        <SampleApp overrides={[override(desktopWindowProvider, memoryWindow)]}>
          <TitleBar onSearch={() => {}} />
        </SampleApp>
      </Sample>
      <Sample name="a browser's window, signed out" wide>
        <TitleBar onSearch={undefined} />
      </Sample>
    </>
  );
}
