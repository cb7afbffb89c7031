/** The device knows its user by a finger or a face. */
export interface Biometrics {
  readonly kind: 'fingerprint' | 'windowsHello';
  /** Whether the device can tell, and somebody has taught it. */
  isAvailable(): Promise<boolean>;
  /** Asks, saying what for. */
  authenticate(reason: string): Promise<boolean>;
}
