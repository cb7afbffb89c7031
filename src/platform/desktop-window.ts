/** The window that the app runs in. What the app cannot do with it on this device is absent. */
export interface DesktopWindow {
  isMaximized(): boolean;
  /** Calls back when it is maximised or restored, whoever does it; what it returns ends that. */
  watch(changed: () => void): () => void;
  toggleMaximized?(): void;
  minimize?(): void;
  /** Moves it along with the pointer that is down. */
  startDrag?(): void;
  /** Like the system's own button: where there is a tray, the app decides what comes of it. */
  close?(): void;
}

/** A browser keeps its windows to itself, but lets a page fill the screen. */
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
