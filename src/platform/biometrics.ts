/** Recognises the device's user by a fingerprint or face. */
export interface Biometrics {
  readonly kind: 'fingerprint' | 'windowsHello';
  /** Whether the device has a sensor, and somebody has registered with it. */
  isAvailable(): Promise<boolean>;
  /** Asks the user, giving the reason. */
  authenticate(reason: string): Promise<boolean>;
}
