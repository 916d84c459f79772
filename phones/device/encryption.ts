/*
 * Fills the phone's NitroModulesProxy with key handles, RSA key pairs, ciphers and password
 * hashing, all done by node:crypto. Bytes come in through fromPhone, which takes the phone's own
 * ArrayBuffer alone, and go back through toPhone, which makes one. A KeyObjectHandle has to be
 * filled by init or initJwk before its key can be exported or handed to an RsaCipher. Slow work
 * such as making a key pair goes through promise, so its result is there only once that has
 * resolved.
 */
import crypto from 'node:crypto';

import type { Foreign, Phone } from './phone';

const KEY_TYPES = { secret: 0, public: 1, private: 2 };
const ENCODINGS = ['pkcs1', 'pkcs8', 'spki', 'sec1'] as const;

/** The native objects behind react-native-quick-crypto, as far as the app needs them, made of Node.js's own. */
export function installEncryption({ global, refuse }: Phone) {
  // Built with the phone's own constructor, so that instanceof holds over there. Only the given
  // bytes are copied: a small Node.js Buffer may be a slice of a larger shared pool.
  const toPhone = (bytes: Uint8Array): Foreign => {
    const buffer = new global.ArrayBuffer(bytes.length);
    new Uint8Array(buffer).set(bytes);
    return buffer;
  };
  // A typed array fails here, and so does an ArrayBuffer made by Node.js, whose constructor is
  // another. The Buffer returned shares the memory of the argument.
  const fromPhone = (buffer: Foreign, what: string): Buffer => {
    if (!(buffer instanceof global.ArrayBuffer)) {
      refuse(`Encryption: ${what} is no ArrayBuffer`);
      throw new global.Error('Value is not an ArrayBuffer');
    }
    return Buffer.from(buffer);
  };
  // The work itself is synchronous, but starts in a later timer turn, after the caller has its
  // promise.
  const promise = <T>(make: () => T) =>
    new global.Promise((resolve: (value: T) => void) => setTimeout(() => resolve(make())));

  class KeyObjectHandle {
    key!: crypto.KeyObject;

    init(type: number, data: Foreign, _format: unknown, encoding?: number) {
      const key = fromPhone(data, 'key');
      if (type === KEY_TYPES.secret) this.key = crypto.createSecretKey(key);
      else if (type === KEY_TYPES.public) {
        // For public keys only 0 matters: any other encoding, or none, is read as spki.
        const name = encoding === 0 ? 'pkcs1' : 'spki';
        this.key = crypto.createPublicKey({ key, format: 'der', type: name });
      } else {
        // The encoding is an index into ENCODINGS, so 3 is sec1, and a missing one becomes 1,
        // pkcs8.
        const name = ENCODINGS[encoding ?? 1] as 'pkcs1' | 'pkcs8' | 'sec1';
        this.key = crypto.createPrivateKey({ key, format: 'der', type: name });
      }
      return true;
    }
    /**
     * A key of kty "oct" is secret. Of the others, those with the private part d become private
     * keys and the rest public ones. The answer is the number in KEY_TYPES, such as 2 for a
     * private key.
     */
    initJwk(key: crypto.JsonWebKey) {
      if (key.kty === 'oct') this.key = crypto.createSecretKey(Buffer.from(key.k!, 'base64url'));
      else {
        const make = key.d ? crypto.createPrivateKey : crypto.createPublicKey;
        this.key = make({ key: { ...key }, format: 'jwk' });
      }
      return KEY_TYPES[this.key.type];
    }
    exportJwk(key: object) {
      // The caller's object is filled and returned, so it stays an object of the phone.
      return Object.assign(key, this.key.export({ format: 'jwk' }));
    }
    exportKey(_format: unknown, encoding: number) {
      // Secret keys have no structure around them: their raw bytes go out, whatever the encoding.
      if (this.key.type === 'secret') return toPhone(this.key.export());
      return toPhone(this.key.export({ format: 'der', type: ENCODINGS[encoding] as 'pkcs1' }));
    }
    getAsymmetricKeyType() {
      return this.key.asymmetricKeyType;
    }
    getSymmetricKeySize() {
      return this.key.symmetricKeySize;
    }
    keyDetail() {
      // Secret and elliptic-curve keys have no modulus, which leaves modulusLength undefined.
      const { modulusLength } = this.key.asymmetricKeyDetails ?? {};
      return { modulusLength, publicExponent: 65537 };
    }
  }

  class RsaKeyPair {
    modulusLength = 0;
    publicExponent = 0;
    pair!: crypto.KeyPairKeyObjectResult;

    setModulusLength(length: number) {
      this.modulusLength = length;
    }
    setPublicExponent(bytes: Foreign) {
      // The bytes are read as one big-endian number: 01 00 01 becomes "010001" and then 65537.
      this.publicExponent = parseInt(fromPhone(bytes, 'publicExponent').toString('hex'), 16);
    }
    /**
     * Plain RSA key generation takes no hash, so there is nothing to keep.
     */
    setHashAlgorithm() {}
    generateKeyPair() {
      // Both values are read at the call, so the setters have to run before it.
      const { modulusLength, publicExponent } = this;
      return promise(() => {
        this.pair = crypto.generateKeyPairSync('rsa', { modulusLength, publicExponent });
      });
    }
    getPublicKey() {
      // spki here and pkcs8 below are also what init assumes when it is given no encoding.
      return toPhone(this.pair.publicKey.export({ format: 'der', type: 'spki' }));
    }
    getPrivateKey() {
      return toPhone(this.pair.privateKey.export({ format: 'der', type: 'pkcs8' }));
    }
  }

  const run =
    (method: 'publicEncrypt' | 'privateDecrypt') =>
    ({ key }: KeyObjectHandle, data: Foreign, padding: number, hash: string, label?: Foreign) => {
      const oaepLabel = label && Buffer.from(label);
      // Node.js gets the hash without its hyphen: "SHA-256" becomes "SHA256".
      const options = { key, padding, oaepHash: hash.replace('-', ''), oaepLabel };
      return toPhone(crypto[method](options, fromPhone(data, 'data')));
    };
  class RsaCipher {
    encrypt = run('publicEncrypt');
    decrypt = run('privateDecrypt');
  }

  type CipherOptions = { isCipher: boolean; cipherType: string; cipherKey: Foreign; iv: Foreign };
  class Cipher {
    cipher: crypto.Cipher | crypto.Decipher;

    constructor({ isCipher, cipherType, cipherKey, iv }: CipherOptions) {
      const make = isCipher ? crypto.createCipheriv : crypto.createDecipheriv;
      // Node.js throws here if the key or the iv has a length that cipherType doesn't allow.
      this.cipher = make(cipherType, fromPhone(cipherKey, 'cipherKey'), fromPhone(iv, 'iv'));
    }
    update(data: Foreign) {
      // A block cipher keeps back an incomplete block, so this can be shorter than the data, even
      // empty; final gives the rest.
      return toPhone(this.cipher.update(fromPhone(data, 'data')));
    }
    final() {
      return toPhone(this.cipher.final());
    }
  }
  class CipherFactory {
    createCipher(options: CipherOptions) {
      return new Cipher(options);
    }
  }

  const derive = (password: Foreign, salt: Foreign, rounds: number, length: number, hash: string) => {
    const given = [fromPhone(password, 'password'), fromPhone(salt, 'salt')] as const;
    return toPhone(crypto.pbkdf2Sync(...given, rounds, length, hash.replace('-', '')));
  };
  class Pbkdf2 {
    pbkdf2Sync = derive;
    pbkdf2(...options: Parameters<typeof derive>) {
      return promise(() => derive(...options));
    }
  }

  const classes: Record<string, new () => object> = {
    KeyObjectHandle,
    RsaKeyPair,
    RsaCipher,
    CipherFactory,
    Pbkdf2,
  };
  // Of the others one is made while the package loads, and never used.
  class Idle {}
  // Each call makes a new object, so two key handles share nothing. A name that isn't in classes
  // gets an Idle.
  global.NitroModulesProxy = {
    createHybridObject: (name: string) => new (classes[name] ?? Idle)(),
  };
}
