const pause = 2000;

/** A code usually stays in front of the camera for a while. It counts once, and again after two seconds. */
export class RepeatedCodes {
  #last: { code: string; at: number } | undefined;

  isNew(code: string, now: number): boolean {
    if (this.#last?.code === code && now - this.#last.at < pause) return false;
    this.#last = { code, at: now };
    return true;
  }
}
