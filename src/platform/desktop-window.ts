/** The app's window. Functions that this device does not offer are missing. */
export interface DesktopWindow {
  isMaximized(): boolean;
  /** Calls `changed` when the window is maximised or restored, by whomever. Returns the function that ends this. */
  watch(changed: () => void): () => void;
  toggleMaximized?(): void;
  minimize?(): void;
  /** Moves the window along with the pressed pointer. */
  startDrag?(): void;
  /** Like the system's close button. If there is a tray, the app decides what happens. */
  close?(): void;
}

/** Browsers do not let a page control its window, but they let it fill the screen. */
export function browserWindow(): DesktopWindow {
  const isMaximized = () => document.fullscreenElement !== null;
  const toggle = () =>
    isMaximized() ? document.exitFullscreen() : document.documentElement.requestFullscreen();
  return {
    isMaximized,
    watch(changed) {
      document.addEventListener('fullscreenchange', changed);
      return () => document.removeEventListener('fullscreenchange', changed);
    },
    ...(document.fullscreenEnabled && { toggleMaximized: () => void toggle().catch(() => {}) }),
  };
}

export function memoryWindow(): DesktopWindow {
  const watchers = new Set<() => void>();
  let maximized = false;
  return {
    isMaximized: () => maximized,
    watch(changed) {
      watchers.add(changed);
      return () => watchers.delete(changed);
    },
    toggleMaximized() {
      maximized = !maximized;
      for (const changed of watchers) changed();
    },
    minimize() {},
    startDrag() {},
    close() {},
  };
}
