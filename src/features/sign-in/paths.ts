/**
 * The paths of the pages for signing in, resetting a password and signing up.
 */
export const loginPath = '/login';
export const shopChoicePath = '/login/shop';
export const forgotPasswordPath = '/forgot-password';
export const signupPhonePath = '/signup/phone';
export const signupCodePath = '/signup/otp';
export const signupAccountPath = '/signup/account';
