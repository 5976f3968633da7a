import parser from '@typescript-eslint/parser'
import vue from 'eslint-plugin-vue'

// oxlint reads the scripts and vue-tsc the types; what only the templates show is checked here.
export default [
  { ignores: ['dist', 'android', 'ios'] },
  ...vue.configs['flat/essential'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser } },
    rules: {
      'vue/multi-word-component-names': 'off',
      'vue/v-bind-style': ['error', 'shorthand', { sameNameShorthand: 'always' }],
      // An Enter may belong to the keyboard, which ends a word by it: that one is no key press.
      'vue/no-restricted-syntax': [
        'error',
        {
          selector: "VDirectiveKey[argument.name='keydown'][modifiers.length=1][modifiers.0.name='enter']",
          message: 'Use @keypress.enter, or half-written words are sent.',
        },
        {
          selector:
            "VElement[name=/^(input|textarea)$/] > VStartTag:not(:has([value.value='range'])) VDirectiveKey[name.name='model']",
          message: 'Use useInputHandler: v-model leaves out the word that is being written.',
        },
      ],
      // Markup of the server could act in our name.
      'vue/no-v-html': ['error', { ignorePattern: '^(cleanHtml|safePostHtml)\\(' }],
    },
  },
  { files: ['src/renew-web-view.js'], languageOptions: { ecmaVersion: 5, sourceType: 'script' } },
]
