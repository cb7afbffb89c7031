/** Keeps the app running without its window, with an icon in the system's notification area. */
export interface Tray {
  /** Shows or replaces the icon. False if the system does not accept one. */
  show(icon: TrayIcon): boolean;
  /** Sets what closing the window does from now on. */
  whenClosing(handle: () => void): void;
  hideWindow(): void;
  /** Restores the window and gives it the focus. */
  bringToFront(): void;
  /** Ends the app. */
  quit(): void;
}

interface TrayIcon {
  readonly tooltip: string;
  readonly onOpen: () => void;
  readonly menu: readonly TrayEntry[];
}

interface TrayEntry {
  readonly label: string;
  readonly onPress: () => void;
  readonly checked?: boolean;
  /** Separated from the entries before it. */
  readonly apart?: boolean;
}

interface MemoryTray extends Tray {
  icon?: TrayIcon;
  window: 'open' | 'hidden' | 'ended';
  closeWindow: () => void;
}

/** For tests: remembers what it was told, and the state of the window. */
export function memoryTray({ takesIcon = true } = {}): MemoryTray {
  const tray: MemoryTray = {
    window: 'open',
    closeWindow() {},
    show(icon) {
      if (takesIcon) tray.icon = icon;
      return takesIcon;
    },
    whenClosing(handle) {
      tray.closeWindow = handle;
    },
    hideWindow() {
      tray.window = 'hidden';
    },
    bringToFront() {
      tray.window = 'open';
    },
    quit() {
      tray.window = 'ended';
    },
  };
  return tray;
}
