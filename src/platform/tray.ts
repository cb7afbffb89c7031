/** Lets the app go on without its window, behind an icon in the system's notification area. */
export interface Tray {
  /** Shows the icon, or another in its place. False when the system takes none. */
  show(icon: TrayIcon): boolean;
  /** What closing the window does from now on. */
  whenClosing(handle: () => void): void;
  hideWindow(): void;
  /** Shows the window again, restored and with the focus. */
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
  /** Stands apart from the entries before it. */
  readonly apart?: boolean;
}

interface MemoryTray extends Tray {
  icon?: TrayIcon;
  window: 'open' | 'hidden' | 'ended';
  closeWindow: () => void;
}

/** Keeps what it was told, and where the window is. */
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
