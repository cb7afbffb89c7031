/** The row of a member whose account is deleted stays without personal data, because repairs and payments refer to it. */
export const nobody = { name: '', phone: '', email: null, avatarPath: null, emailVerifiedAt: null };

export const noSecrets = { passwordHash: null, pinHash: null, twoFactorSecret: null, recoveryCodes: '[]' };
